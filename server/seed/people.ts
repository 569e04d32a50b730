/** What was done on a car for one complaint. */
export interface Job {
  /** The short text on the repair order. */
  request: string;
  /** What the customer said. */
  concern: string;
  /** What the technician wrote. */
  notes: string;
  /** Ids of the catalogue's jobs, or labor that stands in no catalogue. */
  work: (string | [workDescription: string, workHours: number])[];
}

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

export const jobs: Job[] = [
  {
    request: 'Oil change',
    concern: 'The oil light came on for maintenance, it says 15 percent oil life.',
    notes: 'Oil was a quart low and dark. No leaks found. Reset the maintenance light, set tires to 35 psi.',
    work: ['oil-change'],
  },
  {
    request: 'Oil change, high mileage',
    concern: 'Just the regular oil change please. It uses a little oil between changes.',
    notes: 'Slight seepage at the valve cover, not dripping yet. Check again next visit.',
    work: ['oil-change'],
  },
  {
    request: 'Brakes squeal',
    concern: 'There is a loud squeal from the front when I brake, mostly in the morning.',
    notes:
      'Front pads at 2 mm, rotors below minimum thickness. Rear pads at 6 mm, good for now. Bedded in on road test.',
    work: ['brake-rotors-front'],
  },
  {
    request: 'Rear brakes grinding',
    concern: 'I hear metal on metal from the back wheels when I stop.',
    notes: 'Left rear inner pad worn to the backing plate, slide pin seized. Cleaned and greased all four pins.',
    work: ['brake-rotors-rear'],
  },
  {
    request: 'Soft brake pedal',
    concern: 'The brake pedal goes down almost to the floor before it grabs.',
    notes: 'No outside leaks. Pedal sinks under steady pressure, master cylinder bypassing. Firm pedal after bleeding.',
    work: ['master-cylinder'],
  },
  {
    request: 'Brake fluid service',
    concern: 'You told me last time that the brake fluid was due.',
    notes: 'Fluid tested at 3.5 percent water. Flushed until clear at all four wheels.',
    work: ['brake-fluid-flush'],
  },
  {
    request: 'Pulls to the right',
    concern: 'On the freeway I have to hold the wheel to the left or it drifts into the next lane.',
    notes: 'Right front toe and camber out of range, no bent parts. Set to specification, steering wheel centered.',
    work: ['wheel-alignment'],
  },
  {
    request: 'New tires',
    concern: 'The tires are bald and it slid on the wet off-ramp last week.',
    notes: 'All four at 2/32. Outer edges worn on the front, alignment recommended. Torqued the wheels by hand.',
    work: ['tires'],
  },
  {
    request: 'Flat tire',
    concern: 'The left rear keeps going flat. I fill it up and two days later it is low again.',
    notes: 'Screw in the center of the tread. Patched from inside, no leak in the tank afterwards.',
    work: ['tire-repair'],
  },
  {
    request: 'Tire pressure light',
    concern: 'The yellow tire light stays on even though I checked all the tires.',
    notes: 'Right front sensor does not transmit, battery dead. Programmed the new one and relearned all four.',
    work: ['tire-sensor'],
  },
  {
    request: 'Vibration at speed',
    concern: 'The steering wheel shakes at about 65, below that it is fine.',
    notes: 'Both front wheels out of balance, a weight was missing. No shake at 70 on the road test.',
    work: ['tire-balance'],
  },
  {
    request: 'Clunk over bumps',
    concern: 'Every speed bump makes a clunk under my feet.',
    notes: 'Both front sway bar links loose at the ball. Control arm bushings still tight.',
    work: ['sway-link-front'],
  },
  {
    request: 'Bouncy ride',
    concern: 'It floats like a boat and the front dives when I brake.',
    notes: 'Both front struts leaking oil. Replaced as complete assemblies and aligned.',
    work: ['strut-front', 'wheel-alignment'],
  },
  {
    request: 'Humming noise',
    concern: 'There is a hum that gets louder the faster I go. It changes when I turn left.',
    notes: 'Right front hub bearing rough and loose. Quiet on the road test afterwards.',
    work: ['hub-front'],
  },
  {
    request: 'Loose steering',
    concern: 'There is play in the steering, I am always correcting.',
    notes: 'Outer tie rod ends worn on both sides. Rack is tight and dry.',
    work: ['tie-rod-outer', 'wheel-alignment'],
  },
  {
    request: 'Clicking in turns',
    concern: 'When I turn sharp in a parking lot it goes click click click.',
    notes: 'Left outer joint worn, boot torn and dry. Replaced the whole axle.',
    work: ['cv-axle-front'],
  },
  {
    request: 'Battery dead',
    concern: 'I needed a jump start three times this week.',
    notes: 'Battery tests at 180 of 550 amps. Alternator charges at 14.2 volts, no draw when parked.',
    work: ['charging-test', 'battery'],
  },
  {
    request: 'Battery light on',
    concern: 'A red battery light came on while driving and the headlights got dim.',
    notes: 'Alternator puts out 11.8 volts. Belt was glazed, replaced with it. Now 14.3 volts under load.',
    work: ['alternator'],
  },
  {
    request: "Won't start, clicks",
    concern: 'I turn the key and it just clicks once. The lights are bright.',
    notes: 'Battery good. 12.4 volts at the starter and no crank, solenoid contacts burnt.',
    work: ['no-start', 'starter'],
  },
  {
    request: "Cranks, won't start",
    concern: 'It turns over but does not catch. It was fine last night.',
    notes: 'No fuel pressure, pump has power and ground. Replaced the pump module, 55 psi now.',
    work: ['no-start', 'fuel-pump'],
  },
  {
    request: 'Check engine light, rough idle',
    concern: 'The check engine light is blinking and the whole car shakes at red lights.',
    notes: 'P0303. Misfire moved with the coil from cylinder 3 to 1. Plugs worn to 1.6 mm, replaced all.',
    work: ['misfire', 'ignition-coil', 'spark-plugs'],
  },
  {
    request: 'Failed smog check',
    concern: 'It did not pass smog. The paper says something about the catalyst.',
    notes: 'P0420. Rear oxygen sensor follows the front one, no exhaust leaks. Monitors ready after the drive cycle.',
    work: ['check-engine', 'catalytic-converter'],
  },
  {
    request: 'Check engine light',
    concern: 'The check engine light is on but it drives normally.',
    notes: 'P0135, heater circuit of the front oxygen sensor open. Cleared the code, light stays off.',
    work: ['check-engine', 'oxygen-sensor-front'],
  },
  {
    request: 'Check engine light, fuel smell',
    concern: 'The light came on after I filled up, and sometimes I smell gas.',
    notes: 'P0455. Smoke test shows the purge valve stuck open and a cracked cap seal.',
    work: ['smoke-test', 'purge-valve', 'fuel-cap'],
  },
  {
    request: 'Hesitates on acceleration',
    concern: 'When I step on the gas it thinks about it first, then goes.',
    notes:
      'Air flow reads low at wide open throttle. Cleaned the throttle body, replaced the sensor and the air filter.',
    work: ['throttle-clean', 'maf-sensor', 'air-filter'],
  },
  {
    request: 'Overheating',
    concern: 'The temperature needle went into the red on the way up to Tahoe.',
    notes: 'Thermostat stuck closed. No combustion gas in the coolant. Held 195 degrees on a 20 minute road test.',
    work: ['cooling-test', 'thermostat'],
  },
  {
    request: 'Coolant leak',
    concern: 'There is a green puddle under the car every morning.',
    notes: 'Water pump leaking at the weep hole. Replaced with the belt, holds 16 psi for 15 minutes.',
    work: ['water-pump'],
  },
  {
    request: 'Steam from the hood',
    concern: 'Steam came out in front and it smelled sweet, so I pulled over.',
    notes: 'Upper radiator tank cracked. Replaced the radiator and both hoses, fans switch on as they should.',
    work: ['radiator', 'radiator-hoses'],
  },
  {
    request: 'Air conditioning warm',
    concern: 'The AC blows warm air, and it is 100 degrees out there.',
    notes: 'System low by half. Dye at the condenser fitting, new seals. 42 degrees at the vent after charging.',
    work: ['ac-leak-test', 'ac-recharge'],
  },
  {
    request: 'Air conditioning noisy',
    concern: 'There is a grinding noise as soon as I switch on the AC.',
    notes: 'Compressor bearing failed, no metal in the lines. Replaced with the drier and flushed.',
    work: ['ac-compressor'],
  },
  {
    request: 'No heat',
    concern: 'The heater only blows cold air on the passenger side.',
    notes: 'Blend door actuator stripped, clicks behind the glove box. Recalibrated after replacing it.',
    work: ['blend-door-actuator'],
  },
  {
    request: 'Blower does not work',
    concern: 'The fan only works on the highest setting.',
    notes: 'Blower resistor burnt, connector melted. Replaced the resistor and mended the plug, all speeds work.',
    work: ['blower-resistor'],
  },
  {
    request: 'Musty smell',
    concern: 'It smells like old socks when the air is on.',
    notes: 'Cabin filter full of leaves. Cleaned the box and treated the evaporator.',
    work: ['cabin-filter'],
  },
  {
    request: 'Transmission shifts hard',
    concern: 'It jerks going from second to third, worse when it is cold.',
    notes: 'Fluid brown, no metal on the magnet. Shifts clean after the service, come back if it returns.',
    work: ['transmission-filter'],
  },
  {
    request: '60,000 mile service',
    concern: 'The book says it is time for the 60,000 service.',
    notes: 'All points checked. Rear pads at 4 mm, plan on them in about 8,000 miles.',
    work: ['oil-change', 'spark-plugs', 'air-filter', 'cabin-filter', 'brake-inspection'],
  },
  {
    request: 'Timing belt',
    concern: 'A friend told me to have the timing belt done before it breaks.',
    notes:
      'Belt cracked, tensioner weeping. Replaced as a kit with the water pump, timing marks checked twice by hand.',
    work: ['timing-belt'],
  },
  {
    request: 'Oil leak',
    concern: 'There are oil spots on my driveway and a burnt smell after driving.',
    notes: 'Valve cover gasket hard, oil on the exhaust manifold. Cleaned the engine, dry after the road test.',
    work: ['valve-cover-gasket'],
  },
  {
    request: 'Loud exhaust',
    concern: 'It sounds like a race car since yesterday.',
    notes: 'Muffler rusted off at the flange. Replaced with new clamps and hangers.',
    work: ['muffler'],
  },
  {
    request: 'Headlight out',
    concern: 'I was pulled over because one headlight is out.',
    notes: 'Replaced both so that they match, aimed on the wall.',
    work: ['headlight-bulb'],
  },
  {
    request: 'Wipers streak',
    concern: 'I can hardly see in the rain, the wipers just smear it around.',
    notes: 'Front blades torn. Cleaned the glass and filled the washer tank.',
    work: ['wiper-blades'],
  },
  {
    request: 'Window stuck',
    concern: 'The driver window fell into the door and does not come up.',
    notes: 'Regulator cable snapped. Motor works, replaced as one unit.',
    work: ['window-regulator'],
  },
  {
    request: 'Door lock',
    concern: 'The driver door does not lock with the remote any more.',
    notes: 'Lock actuator has power but does not move. Replaced, works from remote and switch.',
    work: ['door-lock-actuator'],
  },
  {
    request: 'Inspection before purchase',
    concern: 'I want to buy this car and would like to know what is wrong with it.',
    notes:
      'Straight frame, no codes. Needs front tires and an oil leak looked at soon. Went through the list together.',
    work: [['Inspect used car and road test', 1.5]],
  },
  {
    request: 'Check before a long trip',
    concern: 'We are driving to Arizona on Friday, can you look it over?',
    notes: 'Fluids, belts, tires, brakes and lights good. Topped off washer fluid, spare tire at 60 psi.',
    work: [['Inspect for a trip', 0.8]],
  },
  {
    request: 'Steering hard to turn',
    concern: 'The steering is heavy and it whines when I turn the wheel.',
    notes: 'Pump noisy and fluid full of air, pressure hose leaking. Flushed until clear.',
    work: ['steering-pump', 'steering-hose'],
  },
];
