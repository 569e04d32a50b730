import type { RepairItem } from '#model/repair';

/** What was done on a car for one complaint. */
export interface Job {
  /** The short text on the repair order. */
  request: string;
  /** What the customer said. */
  concern: string;
  /** What the technician wrote. */
  notes: string;
  lines: JobLine[];
  /** An electric car can need it too. */
  electric?: true;
}

/** Hours for labor; the other fields for parts, whose `workPrice` is for one unit. */
export type JobLine = Pick<RepairItem, 'type' | 'workDescription'> &
  Partial<Pick<RepairItem, 'workHours' | 'workPrice' | 'qty' | 'qtyUom' | 'partNumber' | 'manufacturer'>>;

export interface City {
  name: string;
  zips: string[];
}

/** A company with several cars at the shop, and who speaks for it. */
export interface Company {
  companyName: string;
  nameFirst: string;
  nameLast: string;
  email: string;
  addressStreet: string;
  addressCity: string;
  addressZip: string;
  fleet: { make: string; model: string }[];
}

// prettier-ignore
export const firstNames = [
  'Aaron', 'Abigail', 'Adriana', 'Alicia', 'Amir', 'Andrea', 'Angela', 'Anthony', 'Beatriz', 'Brandon', 'Brian',
  'Carlos', 'Carol', 'Chloe', 'Christina', 'Daniela', 'Darnell', 'David', 'Deborah', 'Denise', 'Derek', 'Elena',
  'Emily', 'Eric', 'Fatima', 'Frank', 'Gabriel', 'George', 'Hannah', 'Harpreet', 'Hector', 'Ian', 'Irene', 'Isabel',
  'Jamal', 'Janet', 'Jason', 'Jennifer', 'Jorge', 'Joyce', 'Karen', 'Keisha', 'Kevin', 'Kim', 'Laura', 'Leonard',
  'Linda', 'Luis', 'Maria', 'Marisol', 'Matthew', 'Mei', 'Michael', 'Monica', 'Nathan', 'Nicole', 'Olivia', 'Omar',
  'Patricia', 'Paul', 'Rachel', 'Raymond', 'Rosa', 'Russell', 'Samantha', 'Sergei', 'Sharon', 'Steven', 'Tanya',
  'Teresa', 'Thomas', 'Tuan', 'Valerie', 'Victor', 'Wendy', 'William', 'Yolanda', 'Zachary',
];

// prettier-ignore
export const lastNames = [
  'Alvarez', 'Anderson', 'Baker', 'Bennett', 'Brooks', 'Campbell', 'Castillo', 'Chan', 'Chavez', 'Clark', 'Coleman',
  'Collins', 'Cooper', 'Cruz', 'Davis', 'Delgado', 'Dhillon', 'Diaz', 'Edwards', 'Ellis', 'Evans', 'Fischer', 'Flores',
  'Foster', 'Garcia', 'Gomez', 'Graham', 'Gutierrez', 'Hamilton', 'Harris', 'Hayes', 'Henderson', 'Hernandez', 'Hughes',
  'Ivanov', 'Jackson', 'Jenkins', 'Johnson', 'Kaur', 'Kelly', 'Kim', 'Larson', 'Lee', 'Lopez', 'Martinez', 'McCoy',
  'Mendoza', 'Miller', 'Mitchell', 'Morales', 'Murphy', 'Nguyen', "O'Brien", 'Ortiz', 'Park', 'Patel', 'Perez',
  'Petrov', 'Phillips', 'Ramirez', 'Reed', 'Rivera', 'Robinson', 'Romero', 'Sanders', 'Santos', 'Schneider', 'Silva',
  'Singh', 'Smith', 'Sullivan', 'Tran', 'Turner', 'Vang', 'Vasquez', 'Walker', 'Washington', 'Wong', 'Xiong', 'Young',
];

/** Without the house number. */
// prettier-ignore
export const streets = [
  'Alder Creek Drive', 'Almond Grove Way', 'Bannon Street', 'Blue Heron Court', 'Broadway', 'Capitol Avenue',
  'Cedar Hollow Lane', 'Clover Field Way', 'Cottonwood Avenue', 'Del Paso Boulevard', 'Eagle Ridge Drive',
  'Elkhorn Boulevard', 'Fair Oaks Boulevard', 'Folsom Boulevard', 'Freeport Boulevard', 'Garden Highway',
  'Granite Park Lane', 'Greenback Lane', 'H Street', 'Hazel Avenue', 'J Street', 'Land Park Drive', 'Larkspur Lane',
  'Madison Avenue', 'Magnolia Court', 'Marconi Avenue', 'Meadow Lark Way', 'Mill Pond Road', 'Northgate Boulevard',
  'Oak Hollow Drive', 'Olive Ranch Road', 'Orchard Lane', 'Pheasant Run Way', 'Redwood Avenue', 'River Bend Way',
  'Riverside Boulevard', 'San Juan Road', 'Silver Maple Court', 'Stockton Boulevard', 'Sunrise Boulevard',
  'Sycamore Street', 'T Street', 'Truxel Road', 'Valley Oak Drive', 'Vineyard Road', 'Walnut Avenue', 'Watt Avenue',
  'Willow Glen Way',
];

export const cities: City[] = [
  {
    name: 'Sacramento',
    zips: ['95811', '95815', '95816', '95818', '95820', '95822', '95825', '95833', '95834', '95835'],
  },
  { name: 'West Sacramento', zips: ['95605', '95691'] },
  { name: 'Roseville', zips: ['95661', '95678', '95747'] },
  { name: 'Elk Grove', zips: ['95624', '95757', '95758'] },
  { name: 'Citrus Heights', zips: ['95610', '95621'] },
  { name: 'Carmichael', zips: ['95608'] },
  { name: 'Rancho Cordova', zips: ['95670', '95742'] },
  { name: 'North Highlands', zips: ['95660'] },
  { name: 'Antelope', zips: ['95843'] },
  { name: 'Rio Linda', zips: ['95673'] },
  { name: 'Fair Oaks', zips: ['95628'] },
  { name: 'Folsom', zips: ['95630'] },
  { name: 'Rocklin', zips: ['95677', '95765'] },
  { name: 'Davis', zips: ['95616', '95618'] },
  { name: 'Woodland', zips: ['95695', '95776'] },
];

const areaCodes = ['916', '279', '530', '209', '707', '925', '510', '415', '408', '650', '559', '831'];

/** A different number for each place below 1080, none of them the shop's. Numbers from 555-0100 on reach nobody. */
export function customerPhone(place: number): string {
  const ending = 10 + (Math.floor(place / areaCodes.length) % 90);
  return `1${areaCodes[place % areaCodes.length]}55501${ending}`;
}

export const companies: Company[] = [
  {
    companyName: 'Delta Breeze Plumbing',
    nameFirst: 'Ron',
    nameLast: 'Kowalski',
    email: 'fleet@deltabreeze.example',
    addressStreet: '418 Richards Boulevard',
    addressCity: 'Sacramento',
    addressZip: '95811',
    fleet: [
      { make: 'Ford', model: 'Transit' },
      { make: 'Ford', model: 'E-Series' },
      { make: 'Chevrolet', model: 'Express' },
    ],
  },
  {
    companyName: 'Two Rivers Courier',
    nameFirst: 'Latoya',
    nameLast: 'Simmons',
    email: 'dispatch@tworivers.example',
    addressStreet: '1275 Harbor Boulevard',
    addressCity: 'West Sacramento',
    addressZip: '95691',
    fleet: [
      { make: 'Ford', model: 'Transit Connect' },
      { make: 'Toyota', model: 'Prius' },
      { make: 'Honda', model: 'Fit' },
    ],
  },
  {
    companyName: 'Valley Oak Landscaping',
    nameFirst: 'Miguel',
    nameLast: 'Barrera',
    email: 'office@valleyoaklandscaping.example',
    addressStreet: '6630 Elkhorn Boulevard',
    addressCity: 'North Highlands',
    addressZip: '95660',
    fleet: [
      { make: 'Ford', model: 'F-250 Super Duty' },
      { make: 'Chevrolet', model: 'Silverado 1500' },
      { make: 'Toyota', model: 'Tacoma' },
    ],
  },
  {
    companyName: 'Camellia Home Care',
    nameFirst: 'Judith',
    nameLast: 'Arroyo',
    email: 'cars@camelliahomecare.example',
    addressStreet: '2901 Marconi Avenue',
    addressCity: 'Sacramento',
    addressZip: '95821',
    fleet: [
      { make: 'Toyota', model: 'Corolla' },
      { make: 'Toyota', model: 'Sienna' },
      { make: 'Nissan', model: 'Versa' },
    ],
  },
  {
    companyName: 'Gold Country Glass & Door',
    nameFirst: 'Peter',
    nameLast: 'Lindqvist',
    email: 'shop@goldcountryglass.example',
    addressStreet: '88 Vernon Street',
    addressCity: 'Roseville',
    addressZip: '95678',
    fleet: [
      { make: 'Ram', model: 'ProMaster' },
      { make: 'Ford', model: 'F-150' },
    ],
  },
];

function labor(workDescription: string, workHours: number): JobLine {
  return { type: 'L', workDescription, workHours };
}

function part(
  workDescription: string,
  manufacturer: string,
  partNumber: string,
  workPrice: number,
  qty = 1,
  qtyUom = 'EA',
): JobLine {
  return { type: 'P', workDescription, manufacturer, partNumber, workPrice, qty, qtyUom };
}

export const jobs: Job[] = [
  {
    request: 'Oil change',
    concern: 'The oil light came on for maintenance, it says 15 percent oil life.',
    notes: 'Oil was a quart low and dark. No leaks found. Reset the maintenance light, set tires to 35 psi.',
    lines: [
      labor('Change engine oil and filter', 0.5),
      part('Full synthetic oil 0W-20', 'Mobil 1', '120758', 8.99, 5, 'QT'),
      part('Oil filter', 'WIX', '57356', 9.49),
      part('Drain plug gasket', 'Dorman', '65274', 1.25),
    ],
  },
  {
    request: 'Oil change, high mileage',
    concern: 'Just the regular oil change please. It uses a little oil between changes.',
    notes: 'Switched to high mileage oil. Slight seepage at the valve cover, not dripping yet. Check again next visit.',
    lines: [
      labor('Change engine oil and filter', 0.5),
      part('High mileage oil 5W-30', 'Valvoline', '782253', 7.49, 5, 'QT'),
      part('Oil filter', 'ACDelco', 'PF63', 8.79),
    ],
  },
  {
    request: 'Brakes squeal',
    concern: 'There is a loud squeal from the front when I brake, mostly in the morning.',
    notes:
      'Front pads at 2 mm, rotors below minimum thickness. Rear pads at 6 mm, good for now. Bedded in on road test.',
    lines: [
      labor('Replace front brake pads and rotors', 1.6),
      part('Ceramic brake pads, front', 'Akebono', 'ACT914', 64.95, 1, 'ST'),
      part('Brake rotor, front', 'Centric', '120.40062', 58.4, 2),
      part('Brake cleaner', 'CRC', '05089', 5.99),
    ],
    electric: true,
  },
  {
    request: 'Rear brakes grinding',
    concern: 'I hear metal on metal from the back wheels when I stop.',
    notes: 'Left rear inner pad worn to the backing plate, slide pin seized. Cleaned and greased all four pins.',
    lines: [
      labor('Replace rear brake pads and rotors', 1.5),
      labor('Free up and lubricate caliper slide pins', 0.4),
      part('Ceramic brake pads, rear', 'Wagner', 'QC1391', 49.95, 1, 'ST'),
      part('Brake rotor, rear', 'Raybestos', '980486R', 46.8, 2),
      part('Caliper hardware kit', 'Carlson', '13469Q', 14.25, 1, 'KT'),
    ],
    electric: true,
  },
  {
    request: 'Soft brake pedal',
    concern: 'The brake pedal goes down almost to the floor before it grabs.',
    notes: 'No outside leaks. Pedal sinks under steady pressure, master cylinder bypassing. Firm pedal after bleeding.',
    lines: [
      labor('Replace brake master cylinder and bleed the system', 2.1),
      part('Brake master cylinder', 'Dorman', 'M630452', 142.3),
      part('Brake fluid DOT 4', 'Castrol', '12614', 9.95, 2, 'PT'),
    ],
    electric: true,
  },
  {
    request: 'Brake fluid service',
    concern: 'You told me last time that the brake fluid was due.',
    notes: 'Fluid tested at 3.5 percent water. Flushed until clear at all four wheels.',
    lines: [labor('Flush brake fluid', 0.9), part('Brake fluid DOT 4', 'Castrol', '12614', 9.95, 3, 'PT')],
    electric: true,
  },
  {
    request: 'Pulls to the right',
    concern: 'On the freeway I have to hold the wheel to the left or it drifts into the next lane.',
    notes: 'Right front toe and camber out of range, no bent parts. Set to specification, steering wheel centered.',
    lines: [labor('Four wheel alignment', 1.2)],
    electric: true,
  },
  {
    request: 'New tires',
    concern: 'The tires are bald and it slid on the wet off-ramp last week.',
    notes: 'All four at 2/32. Outer edges worn on the front, alignment recommended. Torqued the wheels by hand.',
    lines: [
      labor('Mount and balance four tires', 1.2),
      part('All-season tire 215/55R17', 'Michelin', '32097', 178.0, 4),
      part('Valve stem service kit', 'Schrader', '20008', 6.5, 4),
      part('California tire fee', 'State of California', 'CA-TIRE', 1.75, 4),
    ],
    electric: true,
  },
  {
    request: 'Flat tire',
    concern: 'The left rear keeps going flat. I fill it up and two days later it is low again.',
    notes: 'Screw in the center of the tread. Patched from inside, no leak in the tank afterwards.',
    lines: [labor('Repair tire with a patch plug', 0.4), part('Patch plug', 'Tech', '251UL', 4.5)],
    electric: true,
  },
  {
    request: 'Tire pressure light',
    concern: 'The yellow tire light stays on even though I checked all the tires.',
    notes: 'Right front sensor does not transmit, battery dead. Programmed the new one and relearned all four.',
    lines: [
      labor('Replace and program tire pressure sensor', 0.7),
      part('Tire pressure sensor', 'Schrader', '33500', 52.75),
    ],
    electric: true,
  },
  {
    request: 'Vibration at speed',
    concern: 'The steering wheel shakes at about 65, below that it is fine.',
    notes: 'Both front wheels out of balance, a weight was missing. No shake at 70 on the road test.',
    lines: [
      labor('Road test and balance four wheels', 0.9),
      part('Wheel weights', 'Perfect Equipment', 'P300', 8, 1, 'ST'),
    ],
    electric: true,
  },
  {
    request: 'Clunk over bumps',
    concern: 'Every speed bump makes a clunk under my feet.',
    notes: 'Both front sway bar links loose at the ball. Control arm bushings still tight.',
    lines: [labor('Replace front sway bar links', 0.9), part('Sway bar link', 'Moog', 'K750187', 29.85, 2)],
    electric: true,
  },
  {
    request: 'Bouncy ride',
    concern: 'It floats like a boat and the front dives when I brake.',
    notes: 'Both front struts leaking oil. Replaced as complete assemblies and aligned.',
    lines: [
      labor('Replace front struts', 2.6),
      labor('Four wheel alignment', 1.2),
      part('Strut assembly, front left', 'Monroe', '172309', 158.6),
      part('Strut assembly, front right', 'Monroe', '172308', 158.6),
    ],
    electric: true,
  },
  {
    request: 'Humming noise',
    concern: 'There is a hum that gets louder the faster I go. It changes when I turn left.',
    notes: 'Right front hub bearing rough and loose. Quiet on the road test afterwards.',
    lines: [
      labor('Replace front wheel hub bearing', 1.8),
      part('Wheel hub and bearing assembly', 'Timken', 'HA590156', 134.9),
    ],
    electric: true,
  },
  {
    request: 'Loose steering',
    concern: 'There is play in the steering, I am always correcting.',
    notes: 'Outer tie rod ends worn on both sides. Rack is tight and dry.',
    lines: [
      labor('Replace outer tie rod ends', 1.1),
      labor('Four wheel alignment', 1.2),
      part('Outer tie rod end', 'Moog', 'ES800234', 38.2, 2),
    ],
    electric: true,
  },
  {
    request: 'Clicking in turns',
    concern: 'When I turn sharp in a parking lot it goes click click click.',
    notes: 'Left outer joint worn, boot torn and dry. Replaced the whole axle.',
    lines: [
      labor('Replace front left axle shaft', 1.5),
      part('Axle shaft assembly', 'Cardone', '66-4213', 118.75),
      part('Axle seal', 'Timken', '710110', 12.4),
    ],
  },
  {
    request: 'Battery dead',
    concern: 'I needed a jump start three times this week.',
    notes: 'Battery tests at 180 of 550 amps. Alternator charges at 14.2 volts, no draw when parked.',
    lines: [
      labor('Test charging system and replace battery', 0.6),
      part('Battery, group 35', 'Interstate', 'MTP-35', 189.95),
      part('Terminal protection washers', 'NOCO', 'MC303S', 2.99, 1, 'PR'),
    ],
    electric: true,
  },
  {
    request: 'Battery light on',
    concern: 'A red battery light came on while driving and the headlights got dim.',
    notes: 'Alternator puts out 11.8 volts. Belt was glazed, replaced with it. Now 14.3 volts under load.',
    lines: [
      labor('Replace alternator and drive belt', 1.9),
      part('Alternator, remanufactured', 'Denso', '210-0580', 268.0),
      part('Serpentine belt', 'Gates', 'K060841', 34.6),
    ],
  },
  {
    request: "Won't start, clicks",
    concern: 'I turn the key and it just clicks once. The lights are bright.',
    notes: 'Battery good. 12.4 volts at the starter and no crank, solenoid contacts burnt.',
    lines: [
      labor('Diagnose no-start', 0.8),
      labor('Replace starter', 1.4),
      part('Starter, remanufactured', 'Bosch', 'SR3263X', 196.5),
    ],
  },
  {
    request: "Cranks, won't start",
    concern: 'It turns over but does not catch. It was fine last night.',
    notes: 'No fuel pressure, pump has power and ground. Replaced the pump module, 55 psi now.',
    lines: [
      labor('Diagnose no-start', 1),
      labor('Replace fuel pump module', 2.2),
      part('Fuel pump module', 'Delphi', 'FG1324', 284.4),
      part('Fuel tank lock ring', 'Dorman', '579-002', 13.75),
    ],
  },
  {
    request: 'Check engine light, rough idle',
    concern: 'The check engine light is blinking and the whole car shakes at red lights.',
    notes: 'P0303. Misfire moved with the coil from cylinder 3 to 1. Plugs worn to 1.6 mm, replaced all.',
    lines: [
      labor('Diagnose misfire', 1),
      labor('Replace ignition coil and spark plugs', 1.1),
      part('Ignition coil', 'Denso', '673-1309', 72.6),
      part('Iridium spark plug', 'NGK', '97506', 14.8, 4),
    ],
  },
  {
    request: 'Failed smog check',
    concern: 'It did not pass smog. The paper says something about the catalyst.',
    notes: 'P0420. Rear oxygen sensor follows the front one, no exhaust leaks. Monitors ready after the drive cycle.',
    lines: [
      labor('Diagnose catalyst efficiency', 1.2),
      labor('Replace catalytic converter', 1.8),
      part('Catalytic converter, CARB compliant', 'MagnaFlow', '5411018', 1089.0),
      part('Exhaust gasket and bolts', 'Walker', '31634', 18.9, 1, 'KT'),
    ],
  },
  {
    request: 'Check engine light',
    concern: 'The check engine light is on but it drives normally.',
    notes: 'P0135, heater circuit of the front oxygen sensor open. Cleared the code, light stays off.',
    lines: [
      labor('Diagnose check engine light', 0.9),
      labor('Replace front oxygen sensor', 0.7),
      part('Air fuel ratio sensor', 'Denso', '234-9040', 124.2),
    ],
  },
  {
    request: 'Check engine light, fuel smell',
    concern: 'The light came on after I filled up, and sometimes I smell gas.',
    notes: 'P0455. Smoke test shows the purge valve stuck open and a cracked cap seal.',
    lines: [
      labor('Smoke test evaporative system', 1),
      labor('Replace purge valve', 0.5),
      part('Purge valve', 'Standard', 'CP638', 46.3),
      part('Fuel cap', 'Stant', '10834', 15.9),
    ],
  },
  {
    request: 'Hesitates on acceleration',
    concern: 'When I step on the gas it thinks about it first, then goes.',
    notes:
      'Air flow reads low at wide open throttle. Cleaned the throttle body, replaced the sensor and the air filter.',
    lines: [
      labor('Diagnose drivability', 1),
      labor('Clean throttle body and replace air flow sensor', 0.8),
      part('Mass air flow sensor', 'Hitachi', 'MAF0031', 98.7),
      part('Engine air filter', 'WIX', '49115', 18.45),
    ],
  },
  {
    request: 'Overheating',
    concern: 'The temperature needle went into the red on the way up to Tahoe.',
    notes: 'Thermostat stuck closed. No combustion gas in the coolant. Held 195 degrees on a 20 minute road test.',
    lines: [
      labor('Pressure test cooling system', 0.6),
      labor('Replace thermostat and refill coolant', 1.2),
      part('Thermostat with housing', 'Stant', '48858', 41.25),
      part('Coolant, premixed', 'Zerex', '861398', 21.95, 2, 'GA'),
    ],
  },
  {
    request: 'Coolant leak',
    concern: 'There is a green puddle under the car every morning.',
    notes: 'Water pump leaking at the weep hole. Replaced with the belt, holds 16 psi for 15 minutes.',
    lines: [
      labor('Replace water pump and drive belt', 2.7),
      part('Water pump', 'Aisin', 'WPT-190', 112.4),
      part('Serpentine belt', 'Gates', 'K060841', 34.6),
      part('Coolant, premixed', 'Zerex', '861398', 21.95, 2, 'GA'),
    ],
  },
  {
    request: 'Steam from the hood',
    concern: 'Steam came out in front and it smelled sweet, so I pulled over.',
    notes: 'Upper radiator tank cracked. Replaced the radiator and both hoses, fans switch on as they should.',
    lines: [
      labor('Replace radiator and hoses', 2.4),
      part('Radiator', 'Denso', '221-3128', 198.0),
      part('Radiator hose, upper', 'Gates', '23084', 22.8),
      part('Radiator hose, lower', 'Gates', '23085', 24.1),
      part('Coolant, premixed', 'Zerex', '861398', 21.95, 2, 'GA'),
    ],
  },
  {
    request: 'Air conditioning warm',
    concern: 'The AC blows warm air, and it is 100 degrees out there.',
    notes: 'System low by half. Dye at the condenser fitting, new seals. 42 degrees at the vent after charging.',
    lines: [
      labor('Find leak, evacuate and recharge air conditioning', 1.7),
      part('Refrigerant R-134a', 'Chemours', 'R134A-12', 9.5, 18, 'OZ'),
      part('Seal kit', 'Four Seasons', '26843', 12.6, 1, 'KT'),
    ],
  },
  {
    request: 'Air conditioning noisy',
    concern: 'There is a grinding noise as soon as I switch on the AC.',
    notes: 'Compressor bearing failed, no metal in the lines. Replaced with the drier and flushed.',
    lines: [
      labor('Replace air conditioning compressor and drier', 3.4),
      part('Compressor, new', 'Denso', '471-1632', 389.0),
      part('Receiver drier', 'Four Seasons', '83089', 36.5),
      part('Refrigerant R-134a', 'Chemours', 'R134A-12', 9.5, 22, 'OZ'),
    ],
  },
  {
    request: 'No heat',
    concern: 'The heater only blows cold air on the passenger side.',
    notes: 'Blend door actuator stripped, clicks behind the glove box. Recalibrated after replacing it.',
    lines: [labor('Replace blend door actuator', 1.3), part('Blend door actuator', 'Dorman', '604-106', 48.9)],
    electric: true,
  },
  {
    request: 'Blower does not work',
    concern: 'The fan only works on the highest setting.',
    notes: 'Blower resistor burnt, connector melted. Replaced both, all speeds work.',
    lines: [
      labor('Replace blower resistor and connector', 0.8),
      part('Blower motor resistor kit', 'ACDelco', '15-81773', 57.35, 1, 'KT'),
    ],
    electric: true,
  },
  {
    request: 'Musty smell',
    concern: 'It smells like old socks when the air is on.',
    notes: 'Cabin filter full of leaves. Cleaned the box and treated the evaporator.',
    lines: [
      labor('Replace cabin air filter and treat evaporator', 0.5),
      part('Cabin air filter, charcoal', 'Bosch', '6055C', 23.9),
      part('Evaporator cleaner', 'Kool It', '96', 14.5),
    ],
    electric: true,
  },
  {
    request: 'Transmission shifts hard',
    concern: 'It jerks going from second to third, worse when it is cold.',
    notes: 'Fluid brown, no metal on the magnet. Shifts clean after the service, come back if it returns.',
    lines: [
      labor('Service automatic transmission', 1.6),
      part('Transmission fluid', 'Valvoline', '773775', 9.85, 6, 'QT'),
      part('Transmission filter kit', 'ATP', 'B-243', 34.7, 1, 'KT'),
    ],
  },
  {
    request: '60,000 mile service',
    concern: 'The book says it is time for the 60,000 service.',
    notes: 'All points checked. Rear pads at 4 mm, plan on them in about 8,000 miles.',
    lines: [
      labor('60,000 mile service with inspection', 2.8),
      part('Iridium spark plug', 'NGK', '97506', 14.8, 4),
      part('Engine air filter', 'WIX', '49115', 18.45),
      part('Cabin air filter', 'WIX', '24815', 17.2),
      part('Full synthetic oil 0W-20', 'Mobil 1', '120758', 8.99, 5, 'QT'),
      part('Oil filter', 'WIX', '57356', 9.49),
    ],
  },
  {
    request: 'Timing belt',
    concern: 'A friend told me to have the timing belt done before it breaks.',
    notes:
      'Belt cracked, tensioner weeping. Replaced as a kit with the water pump, timing marks checked twice by hand.',
    lines: [
      labor('Replace timing belt and water pump', 4.6),
      part('Timing belt kit with water pump', 'Aisin', 'TKH-002', 238.5, 1, 'KT'),
      part('Coolant, premixed', 'Zerex', '861398', 21.95, 2, 'GA'),
    ],
  },
  {
    request: 'Oil leak',
    concern: 'There are oil spots on my driveway and a burnt smell after driving.',
    notes: 'Valve cover gasket hard, oil on the exhaust manifold. Cleaned the engine, dry after the road test.',
    lines: [
      labor('Replace valve cover gasket', 1.7),
      part('Valve cover gasket set', 'Fel-Pro', 'VS50795R', 39.8, 1, 'ST'),
      part('Engine degreaser', 'Gunk', 'EBGEL', 6.49),
    ],
  },
  {
    request: 'Loud exhaust',
    concern: 'It sounds like a race car since yesterday.',
    notes: 'Muffler rusted off at the flange. Replaced with new clamps and hangers.',
    lines: [
      labor('Replace muffler', 1.2),
      part('Muffler', 'Walker', '54567', 136.2),
      part('Exhaust clamp', 'Walker', '33249', 7.9, 2),
    ],
  },
  {
    request: 'Headlight out',
    concern: 'I was pulled over because one headlight is out.',
    notes: 'Replaced both so that they match, aimed on the wall.',
    lines: [labor('Replace headlight bulbs and aim', 0.5), part('Headlight bulb H11', 'Sylvania', 'H11XV', 22.95, 2)],
    electric: true,
  },
  {
    request: 'Wipers streak',
    concern: 'I can hardly see in the rain, the wipers just smear it around.',
    notes: 'Front blades torn. Cleaned the glass and filled the washer tank.',
    lines: [
      labor('Replace wiper blades', 0.2),
      part('Wiper blade, driver side', 'Bosch', '26A', 24.99),
      part('Wiper blade, passenger side', 'Bosch', '18A', 21.99),
    ],
    electric: true,
  },
  {
    request: 'Window stuck',
    concern: 'The driver window fell into the door and does not come up.',
    notes: 'Regulator cable snapped. Motor works, replaced as one unit.',
    lines: [labor('Replace window regulator', 1.4), part('Window regulator with motor', 'Dorman', '748-122', 94.6)],
    electric: true,
  },
  {
    request: 'Door lock',
    concern: 'The back door does not lock with the remote any more.',
    notes: 'Lock actuator has power but does not move. Replaced, works from remote and switch.',
    lines: [labor('Replace door lock actuator', 1.2), part('Door lock actuator', 'Dorman', '937-816', 63.4)],
    electric: true,
  },
  {
    request: 'Inspection before purchase',
    concern: 'I want to buy this car and would like to know what is wrong with it.',
    notes:
      'Straight frame, no codes. Needs front tires and an oil leak looked at soon. Went through the list together.',
    lines: [labor('Inspect used car and road test', 1.5)],
    electric: true,
  },
  {
    request: 'Check before a long trip',
    concern: 'We are driving to Arizona on Friday, can you look it over?',
    notes: 'Fluids, belts, tires, brakes and lights good. Topped off washer fluid, spare tire at 60 psi.',
    lines: [labor('Inspect for a trip', 0.8), part('Washer fluid', 'Prestone', 'AS657', 4.99, 1, 'GA')],
    electric: true,
  },
  {
    request: 'Steering hard to turn',
    concern: 'The steering is heavy and it whines when I turn the wheel.',
    notes: 'Pump noisy and fluid full of air, pressure hose leaking. Flushed until clear.',
    lines: [
      labor('Replace power steering pump and hose', 2.3),
      part('Power steering pump, remanufactured', 'Cardone', '21-5456', 128.3),
      part('Power steering pressure hose', 'Gates', '352035', 47.6),
      part('Power steering fluid', 'Prestone', 'AS261', 8.75, 2, 'QT'),
    ],
  },
];
