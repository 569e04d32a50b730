import type { Makes } from '../catalogue.ts';

export const american: Makes = {
  Buick: {
    engines: `L36 V6 3.8 205, L82 V6 3.1 175, L67 V6 3.8 240, LY7 V6 3.6 240, L26 V6 3.8 197, LLT V6 3.6 288,
      LE9 I4 2.4 182, LHU I4 2.0 220, LUV I4 1.4 138, LFY V6 3.6 310, LTG I4 2.0 252, LCV I4 2.5 197, LIH I3 1.3 155,
      LSY I4 2.0 228`,
    models: {
      Century: `
        1997-2005 2G4WS5 Sedan FWD: Custom, Limited = L82 A4`,
      Enclave: `
        2008-2017 5GAKR SUV FWD/AWD: CX, CXL, Leather, Premium = LLT A6
        2018-2024 5GAER SUV FWD/AWD: Preferred, Essence, Premium, Avenir = LFY A9`,
      Encore: `
        2013-2022 KL4CJ SUV FWD/AWD: Base, Convenience, Leather, Preferred, Essence = LUV A6`,
      'Encore GX': `
        2020- KL4MM SUV FWD: Preferred, Select, Essence = LIH C1; Essence, Avenir = LIH A9 AWD`,
      Envision: `
        2016-2020 LRBFX SUV FWD/AWD: Preferred, Essence = LCV A6; Premium = LTG A6 AWD
        2021- LRBFZ SUV FWD/AWD: Preferred, Essence, Avenir = LSY A9`,
      LaCrosse: `
        2005-2009 2G4WC5 Sedan FWD: CX, CXL = L26 A4; CXS = LY7 A4
        2010-2016 1G4GC5 Sedan FWD: CX, CXL, Leather, Premium = LE9/LLT A6
        2017-2019 1G4ZP5 Sedan FWD: Preferred, Essence, Premium = LFY A8`,
      LeSabre: `
        1997-2005 1G4HR5 Sedan FWD: Custom, Limited = L36 A4`,
      Lucerne: `
        2006-2011 1G4HP5 Sedan FWD: CX, CXL = L26 A4`,
      Regal: `
        1997-2004 2G4WB5 Sedan FWD: LS = L36 A4; GS = L67 A4
        2011-2017 2G4GR5 Sedan FWD: CXL, Premium = LE9 A6; Turbo, GS = LHU M6/A6`,
    },
  },

  Cadillac: {
    engines: `L37 V8 4.6 300, LD8 V8 4.6 275, LA3 V6 3.2 220, LY7 V6 3.6 255, LP1 V6 2.8 210, LLT V6 3.6 304,
      LFX V6 3.6 318, LQ9 V8 6.0 345, L92 V8 6.2 403, L86 V8 6.2 420, L87 V8 6.2 420, LH2 V8 4.6 320, LF1 V6 3.0 265,
      LCV I4 2.5 202, LTG I4 2.0 272, LGX V6 3.6 310, LSY I4 2.0 237, LSA V8 6.2 556`,
    models: {
      ATS: `
        2013-2018 1G6AA5 Sedan RWD/AWD: Standard = LCV A6; Luxury, Performance, Premium = LTG A6/A8`,
      CTS: `
        2003-2007 1G6DM5 Sedan RWD: Base = LA3/LP1 M5/A5; Luxury = LY7 A5
        2008-2013 1G6DA5 Sedan RWD/AWD: Base, Luxury = LF1 A6; Performance, Premium = LLT A6; CTS-V = LSA M6/A6 RWD
        2014-2019 1G6AR5 Sedan RWD/AWD: Base, Luxury = LTG A8; Premium = LGX A8`,
      CT5: `
        2020- 1G6DN5 Sedan RWD/AWD: Luxury, Premium Luxury, Sport = LSY A10`,
      DeVille: `
        1997-1999 1G6KD5 Sedan FWD: Base, d'Elegance = LD8 A4; Concours = L37 A4
        2000-2005 1G6KE5 Sedan FWD: Base, DHS = LD8 A4; DTS = L37 A4`,
      DTS: `
        2006-2011 1G6KD5 Sedan FWD: Base, Luxury, Performance, Premium = LD8 A4`,
      Escalade: `
        2002-2006 1GYEK6 SUV AWD: Base = LQ9 A4
        2007-2014 1GYUK SUV RWD/AWD: Base, Luxury, Premium, Platinum = L92 A6
        2015-2020 1GYS4 SUV RWD/4WD: Base, Luxury, Premium Luxury, Platinum = L86 A8
        2021- 1GYS4 SUV RWD/4WD: Luxury, Premium Luxury, Sport, Platinum = L87 A10`,
      SRX: `
        2004-2009 1GYEE6 SUV RWD/AWD: Base = LY7 A5; Premium = LH2 A6
        2010-2016 3GYFN SUV FWD/AWD: Base, Luxury, Performance, Premium = LF1/LFX A6`,
      XT4: `
        2019-2025 1GYAZ SUV FWD/AWD: Luxury, Premium Luxury, Sport = LSY A9`,
      XT5: `
        2017- 1GYKN SUV FWD/AWD: Base, Luxury, Premium Luxury, Platinum = LGX A8`,
    },
  },

  Chevrolet: {
    engines: `LN2 I4 2.2 115, LD9 I4 2.4 150, L61 I4 2.2 145, L82 V6 3.1 150, LA1 V6 3.4 180, L36 V6 3.8 200,
      L35 V6 4.3 190, LU3 V6 4.3 195, LR4 V8 4.8 285, LM7 V8 5.3 295, L31 V8 5.7 255, LQ4 V8 6.0 300, LS1 V8 5.7 345,
      LS2 V8 6.0 400, LS3 V8 6.2 430, LT1 V8 6.2 460, LT2 V8 6.2 495, LB7 V8 6.6 300 Diesel, LML V8 6.6 397 Diesel,
      L5P V8 6.6 445 Diesel, L96 V8 6.0 360, L8T V8 6.6 401, LL8 I6 4.2 275, LK5 I4 2.8 175, LLR I5 3.7 242,
      LZ4 V6 3.5 217, LE5 I4 2.4 170, LZE V6 3.5 211, LY5 V8 5.3 315, LFX V6 3.6 305, LLT V6 3.6 288, L83 V8 5.3 355,
      LV3 V6 4.3 285, L84 V8 5.3 355, L3B I4 2.7 310, LUJ I4 1.4 138, LUW I4 1.8 138, LE2 I4 1.4 153, LAF I4 2.4 182,
      LYX I4 1.5 170, LFV I4 1.5 163, LKW I4 2.5 197, LTG I4 2.0 250, LFY V6 3.6 310, LIH I3 1.3 155, LIV I3 1.2 137,
      LV7 I4 1.4 98, LL0 I4 1.2 84, LUV I4 1.4 138, L91 I4 1.6 103, 1ET E - 200 Electric, LUU I4 1.4 149 Hybrid,
      LK0 I4 2.5 328, LCV I4 2.5 200, LGZ V6 3.6 308`,
    models: {
      Astro: `
        1997-2005 1GNDM1 Minivan RWD/AWD: Base, LS, LT = L35 A4`,
      Aveo: `
        2004-2011 KL1TD Sedan/Hatchback FWD: LS, LT = L91 M5/A4`,
      Blazer: `
        1997-2005 1GNCS1 SUV RWD/4WD: LS, LT = L35 M5/A4
        2019- 3GNKB SUV FWD/AWD: 2LT = LTG A9; 3LT, RS, Premier = LGZ A9`,
      'Bolt EV': `
        2017-2023 1G1FX6 Hatchback FWD: LT, Premier, 1LT, 2LT = 1ET A1`,
      'C/K 1500': `
        1997-1998 1GCEC1 Regular/Double RWD/4WD: WT, Cheyenne = LU3 M5/A4; Silverado = L31 A4`,
      Camaro: `
        1997-2002 2G1FP2 Coupe/Convertible RWD: Base, RS = L36 M5/A4; Z28, SS = LS1 M6/A4
        2010-2015 2G1FB1 Coupe/Convertible RWD: 1LS, 1LT, 2LT = LFX M6/A6; 1SS, 2SS = LS3 M6/A6
        2016-2024 1G1FB1 Coupe/Convertible RWD: 1LT, 2LT = LTG M6/A8; 1SS, 2SS = LT1 M6/A10`,
      Cavalier: `
        1997-2001 1G1JC5 Sedan/Coupe FWD: Base, RS, LS = LN2 M5/A4; Z24 = LD9 M5/A4
        2002-2005 1G1JF5 Sedan/Coupe FWD: Base, LS, LS Sport = L61 M5/A4`,
      Cobalt: `
        2005-2010 1G1AK5 Sedan/Coupe FWD: Base, LS, LT = L61 M5/A4; Sport = LE5 M5/A4`,
      Colorado: `
        2004-2008 1GCCS1 Regular/Double RWD/4WD: Base, LS, LT = LK5 M5/A4
        2009-2012 1GCCT1 Regular/Double RWD/4WD: WT, LT = LK5/LLR M5/A4
        2015-2022 1GCGT Double RWD/4WD: Base, WT = LCV M6/A6; LT, Z71, ZR2 = LGZ A8
        2023- 1GCPT Double RWD/4WD: WT, LT, Trail Boss, Z71, ZR2 = L3B A8`,
      Corvette: `
        1997-2004 1G1YY2 Coupe/Convertible RWD: Base = LS1 M6/A4
        2005-2007 1G1YY2 Coupe/Convertible RWD: Base = LS2 M6/A6
        2008-2013 1G1YW2 Coupe/Convertible RWD: Base, Grand Sport = LS3 M6/A6
        2014-2019 1G1YB2 Coupe/Convertible RWD: Stingray, Grand Sport = LT1 M7/A8
        2020- 1G1YA2 Coupe/Convertible RWD: Stingray, 1LT, 2LT, 3LT = LT2 A8`,
      Cruze: `
        2011-2015 1G1PC5 Sedan FWD: LS = LUW M6/A6; 1LT, 2LT, Eco, LTZ = LUJ M6/A6
        2016-2019 1G1BE5 Sedan/Hatchback FWD: L, LS, LT, Premier = LE2 M6/A6`,
      Equinox: `
        2005-2009 2CNDL SUV FWD/AWD: LS, LT = LA1 A5
        2010-2017 2GNAL SUV FWD/AWD: LS, 1LT, 2LT, LTZ = LAF A6; LTZ = LFX A6
        2018- 3GNAX SUV FWD/AWD: LS, LT, RS, Premier = LYX A6`,
      Express: `
        1997-2002 1GCFG2 Van RWD: 1500, 2500 = LU3/L31 A4
        2003- 1GCWG Van RWD: 1500, 2500, 3500 = LM7/LQ4 A4`,
      HHR: `
        2006-2011 3GNDA Wagon FWD: LS = L61 M5/A4; LT = LE5 M5/A4`,
      Impala: `
        2000-2005 2G1WF5 Sedan FWD: Base = LA1 A4; LS = L36 A4
        2006-2013 2G1WT5 Sedan FWD: LS, LT = LZE A4; LTZ = LFX A6
        2014-2020 2G1125 Sedan FWD: LS = LCV A6; LT, LTZ, Premier = LFX A6`,
      Malibu: `
        1997-2003 1G1ND5 Sedan FWD: Base, LS = L82 A4
        2004-2007 1G1ZT5 Sedan FWD: LS = L61 A4; LT, LTZ = LZ4 A4
        2008-2012 1G1ZC5 Sedan FWD: LS, 1LT, 2LT, LTZ = LE5 A4/A6
        2013-2015 1G11C5 Sedan FWD: LS, 1LT, 2LT, LTZ = LKW A6
        2016-2025 1G1ZD5 Sedan FWD: L, LS, LT, RS = LFV A6/C1; Premier = LTG A9`,
      'S-10': `
        1997-2003 1GCCS1 Regular/Double RWD/4WD: Base, LS = LN2/L35 M5/A4`,
      'Silverado 1500': `
        1999-2006 1GCEC1 Regular RWD/4WD: Work Truck, LS = LU3/LR4 M5/A4
        1999-2006 2GCEK1 Double RWD/4WD: Work Truck, LS, LT, Z71 = LR4/LM7 A4
        2007-2013 1GCNC Regular RWD/4WD: WT, LT = LU3/LR4 A4
        2007-2013 3GCPK Double RWD/4WD: WT, LT, LTZ = LR4/LY5 A6
        2014-2018 1GCNK Regular RWD/4WD: WT, LT = LV3/L83 A6
        2014-2018 3GCUK Double RWD/4WD: WT, LT, LTZ, High Country = L83 A6
        2019- 3GCNW Regular RWD/4WD: WT = L3B A8
        2019- 3GCUY Double RWD/4WD: WT, Custom, LT = L3B A8; RST, LT Trail Boss, LTZ, High Country = L84 A10`,
      'Silverado 2500HD': `
        2001-2006 1GCHK2 Double RWD/4WD: LS, LT = LQ4 A4; LT = LB7 A5
        2007-2014 1GC1K Double RWD/4WD: WT, LT, LTZ = L96 A6; LT, LTZ = LML A6
        2015-2019 1GC1KV Double RWD/4WD: WT, LT, LTZ = L96 A6; LTZ, High Country = LML A6
        2020- 1GC4Y Double RWD/4WD: WT, Custom, LT, LTZ = L8T A6; LTZ, High Country = L5P A10`,
      Sonic: `
        2012-2020 1G1JA6 Sedan/Hatchback FWD: LS, LT = LUW M5/A6; LTZ, Premier = LUV M6/A6`,
      Spark: `
        2013-2015 KL8CB Hatchback FWD: LS, 1LT, 2LT = LL0 M5/C1
        2016-2022 KL8CD Hatchback FWD: LS, 1LT, 2LT, ACTIV = LV7 M5/C1`,
      Suburban: `
        1997-1999 1GNFK1 SUV RWD/4WD: Base, LS, LT = L31 A4
        2000-2006 3GNFK1 SUV RWD/4WD: LS, LT, Z71 = LM7 A4
        2007-2014 1GNSK SUV RWD/4WD: LS, LT, LTZ = LY5 A6
        2015-2020 1GNSKH SUV RWD/4WD: LS, LT, Premier = L83 A6
        2021- 1GNSKF SUV RWD/4WD: LS, LT, RST, Z71, Premier, High Country = L84 A10`,
      Tahoe: `
        1997-1999 1GNEK1 SUV RWD/4WD: Base, LS, LT = L31 A4
        2000-2006 1GNEK1 SUV RWD/4WD: LS, LT, Z71 = LR4/LM7 A4
        2007-2014 1GNFK1 SUV RWD/4WD: LS, LT, LTZ = LY5 A6
        2015-2020 1GNSKA SUV RWD/4WD: LS, LT, Premier = L83 A6
        2021- 1GNSKM SUV RWD/4WD: LS, LT, RST, Z71, Premier, High Country = L84 A10`,
      TrailBlazer: `
        2002-2009 1GNDT1 SUV RWD/4WD: LS, LT, LTZ = LL8 A4
        2021- KL79M SUV FWD: LS, LT = LIV C1; ACTIV, RS = LIH A9 AWD`,
      Traverse: `
        2009-2017 1GNKR SUV FWD/AWD: LS, LT, LTZ = LLT A6
        2018-2023 1GNER SUV FWD/AWD: LS, LT, RS, Premier = LFY A9
        2024- 1GNEV SUV FWD/AWD: LS, LT, Z71, RS = LK0 A8`,
      Trax: `
        2015-2022 3GNCJ SUV FWD/AWD: LS, LT, LTZ, Premier = LUV A6
        2024- KL77L SUV FWD: LS, 1RS, LT, ACTIV, 2RS = LIV A6`,
      Volt: `
        2011-2019 1G1RA6 Hatchback FWD: Base, LT, Premier = LUU A1`,
    },
  },

  Chrysler: {
    engines: `EDZ I4 2.4 150, EER V6 2.7 200, EGG V6 3.5 250, EGA V6 3.3 180, EGH V6 3.8 205, ED3 I4 2.4 173,
      EZB V8 5.7 363, ERB V6 3.6 292, EGQ V6 4.0 253, ED6 I4 2.4 184, EEB V6 2.5 168, EGN V6 3.5 235,
      EH3 V6 3.6 260 Hybrid, ECC I4 2.4 180`,
    models: {
      '200': `
        2011-2014 1C3BC Sedan/Convertible FWD: LX, Touring = ED3 A4/A6; Limited, S = ERB A6
        2015-2017 1C3CC Sedan FWD: LX, Limited = ED6 A9; S, C = ERB A9 FWD/AWD`,
      '300': `
        2005-2010 2C3KA Sedan RWD: Base = EER A4; Touring, Limited = EGG A4; 300C = EZB A5 RWD/AWD
        2011-2023 2C3CCA Sedan RWD/AWD: Touring, Limited, 300S = ERB A8; 300C = EZB A8`,
      Pacifica: `
        2004-2008 2A8GM SUV FWD/AWD: Base, Touring = EGN A4; Limited = EGQ A6
        2017- 2C4RC1 Minivan FWD: LX, Touring, Touring L, Limited = ERB A9; Hybrid Touring L, Hybrid Limited = EH3 C1`,
      'PT Cruiser': `
        2001-2010 3C8FY Wagon FWD: Base, Touring, Limited = EDZ M5/A4; GT = ECC M5/A4`,
      Sebring: `
        1997-2000 3C3EL Convertible FWD: JX, JXi = EEB A4
        2001-2006 1C3EL Sedan/Convertible FWD: LX = EDZ A4; LXi, Limited, Touring = EER A4
        2007-2010 1C3LC Sedan/Convertible FWD: Base, LX = ED3 A4; Touring, Limited = EER/EGN A6`,
      'Town & Country': `
        1997-2000 1C4GP Minivan FWD: SX, LX = EGA A4; LXi, Limited = EGH A4
        2001-2007 2C4GP Minivan FWD: LX = EGA A4; Touring, Limited = EGH A4
        2008-2010 2A8HR Minivan FWD: LX = EGA A4; Touring = EGH A6; Limited = EGQ A6
        2011-2016 2C4RC1 Minivan FWD: Touring, Touring-L, Limited = ERB A6`,
    },
  },

  Dodge: {
    engines: `ECB I4 2.0 132, ECH I4 2.0 150, EDZ I4 2.4 150, EEB V6 2.5 163, EER V6 2.7 200, EGA V6 3.3 180,
      EGH V6 3.8 197, ELF V8 5.2 230, EML V8 5.9 245, EHC V6 3.9 175, EKG V6 3.7 210, EVA V8 4.7 235, EZA V8 5.7 345,
      EGG V6 3.5 250, ERB V6 3.6 283, EZH V8 5.7 370, ESG V8 6.4 485, ED3 I4 2.4 173, ECN I4 2.0 158, ED6 I4 2.4 184,
      EBE I4 2.0 160, ETC I6 5.9 235 Diesel, EDT I4 2.0 268, ESD V8 6.2 707, EAM I4 1.4 160`,
    models: {
      Avenger: `
        1997-2000 4B3AU Coupe FWD: Base = ECB M5/A4; ES = EEB A4
        2008-2014 1B3LC Sedan FWD: SE, SXT, Express = ED3 A4/A6; R/T = ERB A6`,
      Caliber: `
        2007-2012 1B3HB Hatchback FWD: SE, SXT, Mainstreet = ECN M5/C1; R/T = ED3 M5/C1`,
      Challenger: `
        2008-2014 2B3CJ Coupe RWD: SE, SXT = EGG/ERB A5; R/T = EZH M6/A5; SRT8 = ESG M6/A5
        2015-2023 2C3CDZ Coupe RWD: SXT, GT = ERB A8 RWD/AWD; R/T = EZH M6/A8; R/T Scat Pack = ESG M6/A8;
          SRT Hellcat = ESD M6/A8`,
      Charger: `
        2006-2010 2B3KA Sedan RWD: SE = EER A4; SXT = EGG A4; R/T = EZA A5 RWD/AWD
        2011-2023 2C3CDX Sedan RWD: SE, SXT, GT = ERB A8 RWD/AWD; R/T = EZH A8; Scat Pack, SRT 392 = ESG A8`,
      Dakota: `
        1997-2004 1B7GL Regular/Double RWD/4WD: Base, Sport = EHC M5/A4; SLT = EVA/EML A4
        2005-2011 1D7HE Double RWD/4WD: ST, SLT = EKG M6/A4; Laramie = EVA A5`,
      Dart: `
        2013-2016 1C3CD Sedan FWD: SE, SXT = EBE M6/A6; Aero = EAM M6/A6; GT, Limited = ED6 M6/A6`,
      Durango: `
        1998-2003 1B4HS SUV 4WD: Sport = EVA A4; SLT = ELF/EML A4
        2004-2009 1D4HB SUV RWD/4WD: SXT = EKG A4; SLT = EVA A5; Limited = EZA A5
        2011- 1C4RDJ SUV RWD/AWD: SXT, GT, Crew, Citadel = ERB A8; R/T = EZH A8; SRT = ESG A8 AWD`,
      'Grand Caravan': `
        1997-2000 1B4GP Minivan FWD: Base, SE = EGA A4; LE, ES = EGH A4
        2001-2007 2D4GP Minivan FWD: SE = EGA A4; Sport, SXT = EGH A4
        2008-2010 2D8HN Minivan FWD: SE = EGA A4; SXT = EGH A6
        2011-2020 2C4RDG Minivan FWD: SE, SXT, Crew, GT = ERB A6`,
      Hornet: `
        2023-2025 ZACND SUV AWD: GT, GT Plus = EDT A9`,
      Intrepid: `
        1998-2004 2B3HD Sedan FWD: Base, SE = EER A4; ES = EGG A4`,
      Journey: `
        2009-2020 3C4PD SUV FWD: SE, AVP = ED3 A4; SXT, Crew = EGG/ERB A6 FWD/AWD; R/T = ERB A6 FWD/AWD`,
      Neon: `
        1997-1999 1B3ES Sedan/Coupe FWD: Base, Highline = ECB M5/A3; Sport, R/T = ECH M5/A3
        2000-2005 1B3ES Sedan FWD: SE, SXT = ECB M5/A4; R/T = ECH M5`,
      Nitro: `
        2007-2012 1D8GU SUV RWD/4WD: SXT, SLT = EKG M6/A4; R/T = EGG A5`,
      'Ram 1500': `
        1997-2001 1B7HC Regular/Double RWD/4WD: WS, ST, Laramie SLT = EHC/ELF/EML M5/A4
        2002-2008 1D7HA Regular/Double RWD/4WD: ST, SLT = EKG M6/A4; SLT, Laramie = EVA/EZA A5
        2009-2010 1D7RB Regular/Double RWD/4WD: ST, SLT = EKG A4; Sport, Laramie = EZA A5`,
      'Ram 2500': `
        1997-2002 3B7KF Regular/Double 4WD: ST, Laramie SLT = EML/ETC M5/A4
        2003-2010 3D7KS Double 4WD: ST, SLT, Laramie = EZA/ETC M6/A5`,
      Stratus: `
        1997-2000 1B3EJ Sedan FWD: Base = ECB M5/A4; ES = EDZ/EEB A4
        2001-2006 1B3EL Sedan FWD: SE, SXT = EDZ A4; ES, R/T = EER A4`,
    },
  },

  Ford: {
    engines: `SPI I4 2.0 110, Zetec I4 2.0 130, Vulcan V6 3.0 155, Duratec-30 V6 3.0 200, Essex V6 3.8 193,
      Cologne V6 4.0 210, Lima I4 2.3 112, Triton-46 V8 4.6 231, Triton-54 V8 5.4 260, Essex-42 V6 4.2 202,
      Duratec-23 I4 2.3 153, Duratec-20 I4 2.0 140, Triton-54-3V V8 5.4 300, Modular-3V V8 4.6 300,
      Power-Stroke-73 V8 7.3 250 Diesel, Power-Stroke-60 V8 6.0 325 Diesel, Power-Stroke-67 V8 6.7 400 Diesel,
      Duratec-25 I4 2.5 175, Duratec-35 V6 3.5 265, Cyclone-37 V6 3.7 302, Coyote V8 5.0 412, Coyote-3 V8 5.0 460,
      EcoBoost-35 V6 3.5 365, EcoBoost-27 V6 2.7 325, EcoBoost-23 I4 2.3 310, EcoBoost-20 I4 2.0 240,
      EcoBoost-16 I4 1.6 178, EcoBoost-15 I4 1.5 181, Dragon I3 1.5 181, Sigma I4 1.6 120, Duratec-GDI I4 2.0 160,
      Triton-62 V8 6.2 385, Godzilla V8 7.3 430, Triton-V10 V10 6.8 310, Cyclone-33 V6 3.3 290,
      Atkinson I4 2.5 191 Hybrid, Mach-E E - 266 Electric, Lightning E - 452 Electric, CVH I4 2.0 110,
      Cyclone-35 V6 3.5 275, Atkinson-20 I4 2.0 188 Hybrid`,
    models: {
      Bronco: `
        2021- 1FMDE5 SUV 4WD: Base, Big Bend, Black Diamond = EcoBoost-23 M7/A10; Outer Banks, Badlands, Wildtrak =
          EcoBoost-27 A10`,
      'Bronco Sport': `
        2021- 3FMCR9 SUV AWD: Base, Big Bend, Outer Banks = Dragon A8; Badlands = EcoBoost-20 A8`,
      'Crown Victoria': `
        1997-2011 2FAFP7 Sedan RWD: Base, LX, Police Interceptor = Triton-46 A4`,
      Edge: `
        2007-2010 2FMDK3 SUV FWD/AWD: SE, SEL, Limited = Duratec-35 A6
        2011-2014 2FMDK4 SUV FWD/AWD: SE, SEL, Limited = Cyclone-35 A6; Sport = Cyclone-37 A6
        2015-2024 2FMPK4 SUV FWD/AWD: SE, SEL, Titanium = EcoBoost-20 A6/A8; Sport, ST = EcoBoost-27 A8 AWD`,
      Escape: `
        2001-2007 1FMYU0 SUV FWD/4WD: XLS = Duratec-23 M5/A4; XLT, Limited = Duratec-30 A4
        2008-2012 1FMCU0 SUV FWD/4WD: XLS, XLT, Limited = Duratec-25 M5/A6; XLT, Limited = Duratec-30 A6
        2013-2019 1FMCU9 SUV FWD/4WD: S = Duratec-25 A6 FWD; SE, SEL = EcoBoost-16/EcoBoost-15 A6;
          Titanium = EcoBoost-20 A6
        2020- 1FMCU6 SUV FWD/AWD: S, SE, SEL = Dragon A8; Titanium = EcoBoost-20 A8 AWD; SE Hybrid = Atkinson C1`,
      Escort: `
        1997-2002 1FAFP1 Sedan FWD: Base, LX, SE = CVH M5/A4; ZX2 = Zetec M5/A4`,
      'E-Series': `
        1997-2014 1FTNE2 Van RWD: E-150, E-250 = Triton-46/Triton-54 A4; E-350 = Triton-54/Triton-V10 A5`,
      Expedition: `
        1997-2006 1FMPU1 SUV RWD/4WD: XLT = Triton-46 A4; Eddie Bauer, Limited = Triton-54 A4
        2007-2014 1FMJU1 SUV RWD/4WD: XLT, EL, Limited, King Ranch = Triton-54-3V A6
        2015- 1FMJU2 SUV RWD/4WD: XL, XLT, Limited, King Ranch, Platinum = EcoBoost-35 A6/A10`,
      Explorer: `
        1997-2001 1FMZU3 SUV RWD/4WD: XL, XLT, Eddie Bauer, Limited = Cologne M5/A5
        2002-2005 1FMZU7 SUV RWD/4WD: XLS, XLT = Cologne M5/A5; Eddie Bauer, Limited = Triton-46 A5
        2006-2010 1FMEU7 SUV RWD/4WD: XLT, Eddie Bauer = Cologne A5; Limited = Modular-3V A6
        2011-2019 1FM5K8 SUV FWD/4WD: Base, XLT, Limited = Cyclone-35 A6; Sport, Platinum = EcoBoost-35 A6 4WD
        2020- 1FMSK8 SUV RWD/4WD: Base, XLT, Limited = EcoBoost-23 A10; ST, Platinum = EcoBoost-27 A10`,
      'F-150': `
        1997-2003 1FTZF1 Regular RWD/4WD: XL, XLT = Essex-42/Triton-46 M5/A4
        1997-2003 1FTZX1 Double RWD/4WD: XL, XLT = Triton-46 A4; Lariat = Triton-54 A4
        2004-2008 1FTRF1 Regular RWD/4WD: XL, STX, XLT = Essex-42/Triton-46 M5/A4
        2004-2008 1FTPW1 Double RWD/4WD: XLT, FX4, Lariat, King Ranch = Triton-46/Triton-54-3V A4
        2009-2014 1FTMF1 Regular RWD/4WD: XL, XLT = Cyclone-37/Coyote A6
        2009-2014 1FTFW1 Double RWD/4WD: XL, XLT, Lariat, Platinum = Coyote/EcoBoost-35 A6
        2015-2020 1FTMF1 Regular RWD/4WD: XL, XLT = Cyclone-33/Coyote A6
        2015-2020 1FTEW1 Double RWD/4WD: XL, XLT = EcoBoost-27 A6; Lariat, King Ranch, Platinum = Coyote/EcoBoost-35 A10
        2021- 1FTMF1 Regular RWD/4WD: XL, XLT = Cyclone-33/Coyote-3 A10
        2021- 1FTFW1 Double RWD/4WD: XL, XLT = EcoBoost-27/Coyote-3 A10;
          Lariat, King Ranch, Platinum = Coyote-3/EcoBoost-35 A10`,
      'F-150 Lightning': `
        2022-2025 1FTVW1 Double 4WD: Pro, XLT, Lariat, Platinum = Lightning A1`,
      'F-250 Super Duty': `
        1999-2004 1FTNW2 Regular/Double RWD/4WD: XL, XLT, Lariat = Triton-54/Power-Stroke-73 M6/A4
        2005-2010 1FTSW2 Regular/Double RWD/4WD: XL, XLT, Lariat = Triton-54-3V/Power-Stroke-60 M6/A5
        2011-2016 1FT7W2 Regular/Double RWD/4WD: XL, XLT, Lariat = Triton-62/Power-Stroke-67 A6
        2017- 1FT7W2 Regular/Double RWD/4WD: XL, XLT, Lariat, King Ranch = Triton-62/Godzilla/Power-Stroke-67 A6/A10`,
      Fiesta: `
        2011-2019 3FADP4 Sedan/Hatchback FWD: S, SE, Titanium = Sigma M5/A6`,
      Flex: `
        2009-2019 2FMGK5 SUV FWD/AWD: SE, SEL, Limited = Duratec-35 A6; Titanium = EcoBoost-35 A6 AWD`,
      Focus: `
        2000-2004 1FAFP3 Sedan/Hatchback/Wagon FWD: LX, SE = SPI M5/A4; ZTS, ZX3 = Zetec M5/A4
        2005-2007 1FAFP3 Sedan/Hatchback/Wagon FWD: S, SE, SES = Duratec-20 M5/A4
        2008-2011 1FAHP3 Sedan/Coupe FWD: S, SE, SES, SEL = Duratec-20 M5/A4
        2012-2018 1FADP3 Sedan/Hatchback FWD: S, SE, SEL, Titanium = Duratec-GDI M5/A6`,
      Fusion: `
        2006-2009 3FAHP0 Sedan FWD: S, SE, SEL = Duratec-23 M5/A5; SE, SEL = Duratec-30 A6
        2010-2012 3FAHP0 Sedan FWD: S, SE, SEL = Duratec-25 M6/A6; SEL, Sport = Duratec-30/Duratec-35 A6
        2013-2020 3FA6P0 Sedan FWD: S, SE = Duratec-25 A6; SE, SEL = EcoBoost-15 A6; Titanium = EcoBoost-20 A6 FWD/AWD;
          SE Hybrid, Titanium Hybrid = Atkinson-20 C1`,
      Maverick: `
        2022- 3FTTW8 Double FWD: XL, XLT, Lariat = Atkinson C1; XL, XLT, Lariat, Tremor = EcoBoost-20 A8 AWD`,
      Mustang: `
        1997-2004 1FAFP4 Coupe/Convertible RWD: Base, Deluxe = Essex M5/A4; GT = Triton-46 M5/A4
        2005-2010 1ZVFT8 Coupe/Convertible RWD: Deluxe, Premium = Cologne M5/A5; GT = Modular-3V M5/A5
        2011-2014 1ZVBP8 Coupe/Convertible RWD: V6, V6 Premium = Cyclone-37 M6/A6; GT, GT Premium = Coyote M6/A6
        2015-2023 1FA6P8 Coupe/Convertible RWD: EcoBoost, EcoBoost Premium = EcoBoost-23 M6/A10; GT, GT Premium =
          Coyote-3 M6/A10
        2024- 1FAGP8 Coupe/Convertible RWD: EcoBoost, EcoBoost Premium = EcoBoost-23 A10;
          GT, GT Premium = Coyote-3 M6/A10`,
      'Mustang Mach-E': `
        2021- 3FMTK1 SUV RWD/AWD: Select, Premium = Mach-E A1; GT = Mach-E A1 AWD`,
      Ranger: `
        1997-2000 1FTYR1 Regular/Double RWD/4WD: XL, XLT = Lima/Vulcan M5/A4
        2001-2011 1FTYR1 Regular/Double RWD/4WD: XL = Duratec-23 M5/A5; XLT, Sport, FX4 = Vulcan/Cologne M5/A5
        2019- 1FTER4 Double RWD/4WD: XL, XLT, Lariat = EcoBoost-23 A10`,
      Taurus: `
        1997-2007 1FAFP5 Sedan/Wagon FWD: LX, SE, SES = Vulcan A4; SEL = Duratec-30 A4
        2008-2009 1FAHP2 Sedan FWD/AWD: SEL, Limited = Duratec-35 A6
        2010-2019 1FAHP2 Sedan FWD: SE, SEL, Limited = Cyclone-35 A6 FWD/AWD; SHO = EcoBoost-35 A6 AWD`,
      Transit: `
        2015- 1FTYE1 Van RWD: T-150, T-250, T-350 = Cyclone-37/EcoBoost-35 A6/A10`,
      'Transit Connect': `
        2010-2013 NM0LS Van FWD: XL, XLT = Duratec-20 A4
        2014-2023 NM0LE Van FWD: XL, XLT, Titanium = Duratec-25 A6`,
      Windstar: `
        1997-2003 2FMDA5 Minivan FWD: Base, LX, SE, SEL, Limited = Essex A4`,
    },
  },

  GMC: {
    engines: `LU3 V6 4.3 195, LR4 V8 4.8 285, LM7 V8 5.3 295, L31 V8 5.7 255, LQ4 V8 6.0 300, LL8 I6 4.2 275,
      LY5 V8 5.3 315, L92 V8 6.2 403, LB7 V8 6.6 300 Diesel, LML V8 6.6 397 Diesel, L5P V8 6.6 445 Diesel,
      L96 V8 6.0 360, L8T V8 6.6 401, LV3 V6 4.3 285, L83 V8 5.3 355, L86 V8 6.2 420, L84 V8 5.3 355, L87 V8 6.2 420,
      L3B I4 2.7 310, LLT V6 3.6 288, LCV I4 2.5 193, LGX V6 3.6 310, LSY I4 2.0 228, LAF I4 2.4 182, LFX V6 3.6 301,
      LYX I4 1.5 170, LTG I4 2.0 252, LK5 I4 2.8 175, LLR I5 3.7 242, LGZ V6 3.6 308, LK0 I4 2.5 328`,
    models: {
      Acadia: `
        2007-2016 1GKKR SUV FWD/AWD: SLE, SLT, Denali = LLT A6
        2017-2023 1GKKN SUV FWD/AWD: SL, SLE = LCV/LSY A6/A9; SLT, Denali = LGX A9
        2024- 1GKEN SUV FWD/AWD: Elevation, AT4, Denali = LK0 A8`,
      Canyon: `
        2004-2012 1GTCS1 Regular/Double RWD/4WD: SL, SLE = LK5/LLR M5/A4
        2015-2022 1GTG6 Double RWD/4WD: Base, SLE = LCV M6/A6; SLT, Denali = LGZ A8
        2023- 1GTP6 Double RWD/4WD: Elevation, AT4, Denali = L3B A8`,
      Envoy: `
        2002-2009 1GKDT1 SUV RWD/4WD: SLE, SLT, Denali = LL8 A4`,
      Savana: `
        1997-2002 1GTFG1 Van RWD: 1500, 2500 = LU3/L31 A4
        2003- 1GTW7 Van RWD: 1500, 2500, 3500 = LM7/LQ4 A4`,
      'Sierra 1500': `
        1999-2006 1GTEC1 Regular RWD/4WD: Work Truck, SLE = LU3/LR4 M5/A4
        1999-2006 2GTEK1 Double RWD/4WD: SLE, SLT = LR4/LM7 A4
        2007-2013 3GTP2 Double RWD/4WD: SL, SLE, SLT = LR4/LY5 A6; Denali = L92 A6
        2014-2018 3GTU2 Double RWD/4WD: Base, SLE = LV3/L83 A6; SLT = L83 A8; Denali = L86 A8
        2019- 3GTU9 Double RWD/4WD: Pro, SLE, Elevation = L3B A8; SLT, AT4 = L84 A10; Denali = L84/L87 A10`,
      'Sierra 2500HD': `
        2001-2006 1GTHK2 Double RWD/4WD: SLE, SLT = LQ4 A4; SLT = LB7 A5
        2007-2019 1GT12 Double RWD/4WD: Base, SLE, SLT = L96 A6; SLT, Denali = LML A6
        2020- 1GT49 Double RWD/4WD: Pro, SLE, SLT = L8T A6; SLT, AT4, Denali = L5P A10`,
      Terrain: `
        2010-2017 2GKAL SUV FWD/AWD: SLE, SLT, Denali = LAF A6; SLT, Denali = LFX A6
        2018- 3GKAL SUV FWD/AWD: SL, SLE, SLT, AT4 = LYX A9; Denali = LTG A9`,
      Yukon: `
        1997-1999 1GKEK1 SUV RWD/4WD: SLE, SLT = L31 A4
        2000-2006 1GKEK6 SUV RWD/4WD: SLE, SLT = LR4/LM7 A4; Denali = LQ4 A4 AWD
        2007-2014 1GKS2 SUV RWD/4WD: SLE, SLT = LY5 A6; Denali = L92 A6
        2015-2020 1GKS2 SUV RWD/4WD: SLE, SLT = L83 A6; Denali = L86 A8
        2021- 1GKS2 SUV RWD/4WD: SLE, SLT, AT4 = L84 A10; Denali = L87 A10`,
    },
  },

  Jeep: {
    engines: `EPE I4 2.5 120, ERH I6 4.0 190, ELF V8 5.2 220, EVA V8 4.7 235, EKG V6 3.7 210, EZB V8 5.7 357,
      EGT V6 3.8 202, ERB V6 3.6 285, ED3 I4 2.4 172, ECN I4 2.0 158, ED6 I4 2.4 184, EHB V6 3.2 271, EC1 I4 2.0 270,
      EAM I4 1.4 160, EXF V6 3.0 240 Diesel, EJH I4 1.3 177, ESG V8 6.4 475, EC3 I4 2.0 200, ETB I4 2.0 375 Hybrid`,
    models: {
      Cherokee: `
        1997-2001 1J4FF SUV RWD/4WD: SE = EPE M5/A3; Sport, Classic, Limited = ERH M5/A4
        2014-2023 1C4PJ SUV FWD/4WD: Sport, Latitude = ED6 A9; Limited, Trailhawk = EHB A9`,
      Compass: `
        2007-2016 1J4FT SUV FWD/4WD: Sport = ECN M5/C1; Latitude, Limited = ED3 M5/C1
        2017-2022 3C4NJ SUV FWD/4WD: Sport, Latitude, Trailhawk, Limited = ED6 M6/A9
        2023- 3C4NJ SUV 4WD: Sport, Latitude, Trailhawk, Limited = EC3 A8`,
      Gladiator: `
        2020- 1C6HJ Double 4WD: Sport, Sport S, Overland, Rubicon, Mojave = ERB M6/A8`,
      'Grand Cherokee': `
        1997-1998 1J4GZ SUV RWD/4WD: Laredo = ERH A4; Limited = ERH/ELF A4
        1999-2004 1J4GW SUV RWD/4WD: Laredo = ERH A4; Limited, Overland = ERH/EVA A4
        2005-2010 1J4GR SUV RWD/4WD: Laredo = EKG A5; Limited, Overland = EVA/EZB A5
        2011-2021 1C4RJF SUV RWD/4WD: Laredo, Limited = ERB A8; Overland, Summit = ERB/EZB/EXF A8; SRT = ESG A8 4WD
        2022- 1C4RJH SUV RWD/4WD: Laredo, Limited, Overland, Summit = ERB A8; Limited 4xe = ETB A8 4WD`,
      Liberty: `
        2002-2007 1J4GL SUV RWD/4WD: Sport, Renegade, Limited = EKG M6/A4
        2008-2012 1J8GN SUV RWD/4WD: Sport, Limited = EKG A4`,
      Patriot: `
        2007-2010 1J8FT SUV FWD/4WD: Sport, Limited = ED3 M5/C1
        2011-2017 1C4NJ SUV FWD/4WD: Sport = ECN M5/C1; Latitude, Limited = ED3 M5/C1`,
      Renegade: `
        2015-2023 ZACCJ SUV FWD/4WD: Sport, Latitude = EAM M6/A9; Limited, Trailhawk = ED6/EJH A9`,
      Wrangler: `
        1997-2006 1J4FA SUV-2 4WD: SE = EPE M5/A3; Sport, Sahara, Rubicon = ERH M5/A4
        2007-2011 1J4BA SUV-2/SUV 4WD: X, Sport, Sahara, Rubicon = EGT M6/A4
        2012-2018 1C4BJ SUV-2/SUV 4WD: Sport, Sahara, Rubicon = ERB M6/A5
        2019- 1C4HJX SUV-2/SUV 4WD: Sport S, Sahara, Rubicon = ERB M6/A8; Willys = EC1 A8`,
    },
  },

  Lincoln: {
    engines: `Triton-46 V8 4.6 239, InTech V8 5.4 300, Triton-54-3V V8 5.4 310, Duratec-35 V6 3.5 263,
      Cyclone-37 V6 3.7 305, EcoBoost-35 V6 3.5 380, EcoBoost-20 I4 2.0 240, EcoBoost-27 V6 2.7 335,
      Duratec-30 V6 3.0 232, Atkinson-20 I4 2.0 188 Hybrid, AJ-V8 V8 3.9 252`,
    models: {
      Corsair: `
        2020- 5LMCJ SUV FWD/AWD: Standard, Reserve = EcoBoost-20 A8`,
      LS: `
        2000-2006 1LNFM8 Sedan RWD: V6 = Duratec-30 M5/A5; V8 = AJ-V8 A5`,
      MKX: `
        2007-2010 2LMDU6 SUV FWD/AWD: Base = Duratec-35 A6
        2011-2018 2LMDJ SUV FWD/AWD: Base, Premiere, Select, Reserve = Cyclone-37/EcoBoost-27 A6`,
      MKZ: `
        2007-2012 3LNHM2 Sedan FWD/AWD: Base = Duratec-35 A6
        2013-2020 3LN6L2 Sedan FWD: Base, Select, Reserve = EcoBoost-20 A6 FWD/AWD; Hybrid = Atkinson-20 C1`,
      Navigator: `
        1998-2006 5LMFU2 SUV RWD/4WD: Base, Luxury, Ultimate = InTech A4
        2007-2014 5LMJJ2 SUV RWD/4WD: Base, Luxury, L = Triton-54-3V A6
        2015- 5LMJJ3 SUV RWD/4WD: Select, Reserve, Black Label = EcoBoost-35 A6/A10`,
      'Town Car': `
        1997-2011 1LNHM8 Sedan RWD: Executive, Signature, Cartier, Signature Limited = Triton-46 A4`,
    },
  },

  Mercury: {
    engines: `Triton-46 V8 4.6 224, Vulcan V6 3.0 155, Duratec-30 V6 3.0 200, Cologne V6 4.0 210,
      Duratec-23 I4 2.3 160, Duratec-25 I4 2.5 175, Modular-3V V8 4.6 292`,
    models: {
      'Grand Marquis': `
        1997-2011 2MEFM7 Sedan RWD: GS, LS = Triton-46 A4`,
      Mariner: `
        2005-2007 4M2YU5 SUV FWD/4WD: Convenience, Luxury, Premier = Duratec-23/Duratec-30 A4
        2008-2011 4M2CU8 SUV FWD/4WD: Base, Premier = Duratec-25/Duratec-30 A6`,
      Milan: `
        2006-2009 3MEHM0 Sedan FWD: Base, Premier = Duratec-23 M5/A5; Premier = Duratec-30 A6
        2010-2011 3MEHM0 Sedan FWD: Base, Premier = Duratec-25 M6/A6`,
      Mountaineer: `
        1997-2001 4M2ZU5 SUV RWD/4WD: Base = Cologne A5
        2002-2010 4M2ZU8 SUV RWD/4WD: Convenience, Luxury, Premier = Cologne A5; Premier = Modular-3V A6`,
      Sable: `
        1997-2005 1MEFM5 Sedan/Wagon FWD: GS = Vulcan A4; LS = Duratec-30 A4`,
    },
  },

  Pontiac: {
    engines: `LD9 I4 2.4 150, L61 I4 2.2 140, LA1 V6 3.4 170, L82 V6 3.1 160, L36 V6 3.8 200, L67 V6 3.8 240,
      L26 V6 3.8 200, LE5 I4 2.4 169, LZ4 V6 3.5 224, LY7 V6 3.6 252, 1ZZ-FE I4 1.8 126, 2ZR-FE I4 1.8 132,
      2AZ-FE I4 2.4 158, LS1 V8 5.7 305, LNK V6 3.4 185`,
    models: {
      Bonneville: `
        1997-2005 1G2HX5 Sedan FWD: SE, SLE = L36 A4; SSEi = L67 A4`,
      Firebird: `
        1997-2002 2G2FS2 Coupe/Convertible RWD: Base = L36 M5/A4; Formula, Trans Am = LS1 M6/A4`,
      G6: `
        2005-2010 1G2ZG5 Sedan/Coupe FWD: Base, SE = LE5 A4; GT = LZ4 A4; GTP = LY7 A6`,
      'Grand Am': `
        1997-1998 1G2NE5 Sedan/Coupe FWD: SE, GT = LD9 M5/A4; SE, GT = L82 A4
        1999-2005 1G2NF5 Sedan/Coupe FWD: SE = L61 M5/A4; SE1, GT, GT1 = LA1 A4`,
      'Grand Prix': `
        1997-2003 1G2WJ5 Sedan/Coupe FWD: SE = L82 A4; GT = L36 A4; GTP = L67 A4
        2004-2008 2G2WP5 Sedan FWD: Base, GT = L26 A4`,
      Torrent: `
        2006-2009 2CKDL SUV FWD/AWD: Base = LNK A5; GXP = LY7 A6`,
      Vibe: `
        2003-2008 5Y2SL Hatchback FWD: Base = 1ZZ-FE M5/A4
        2009-2010 5Y2SP Hatchback FWD: Base = 2ZR-FE M5/A4; GT, 2.4L = 2AZ-FE M5/A5`,
    },
  },

  Ram: {
    engines: `EKG V6 3.7 215, EVA V8 4.7 310, EZB V8 5.7 395, ERB V6 3.6 305, EXF V6 3.0 240 Diesel, ESB V8 6.4 410,
      ETK I6 6.7 370 Diesel, EH5 I6 3.0 420`,
    models: {
      '1500': `
        2011-2012 1D7RV Regular/Double RWD/4WD: ST, SLT = EKG/EVA A4; Big Horn, Sport, Laramie = EZB A6
        2013-2018 1C6RR Regular/Double RWD/4WD: Tradesman, Express = ERB A8; SLT, Big Horn, Laramie = ERB/EZB/EXF A8
        2019-2024 1C6SR Double RWD/4WD: Tradesman, Big Horn = ERB/EZB A8; Laramie, Rebel, Limited = EZB A8
        2025- 1C6SR Double RWD/4WD: Tradesman, Big Horn = ERB A8; Laramie, Rebel, Limited = EH5 A8`,
      '2500': `
        2011-2018 3C6UR Double RWD/4WD: Tradesman, SLT, Big Horn, Laramie = EZB/ESB/ETK M6/A6
        2019- 3C6UR Double RWD/4WD: Tradesman, Big Horn, Laramie, Power Wagon = ESB A8;
          Big Horn, Laramie, Limited = ETK A6`,
      ProMaster: `
        2014- 3C6TR Van FWD: 1500, 2500, 3500 = ERB A6/A9`,
    },
  },

  Saturn: {
    engines: `L24 I4 1.9 100, LL0 I4 1.9 124, L61 I4 2.2 140, LE5 I4 2.4 170, L66 V6 3.5 250, L81 V6 3.0 182,
      LY7 V6 3.6 252, LLT V6 3.6 288`,
    models: {
      Aura: `
        2007-2009 1G8ZS5 Sedan FWD: XE = LE5 A4; XR = LY7 A6`,
      Ion: `
        2003-2007 1G8AJ5 Sedan/Coupe FWD: 1, 2, 3 = L61 M5/A4`,
      'L-Series': `
        2000-2005 1G8JU5 Sedan/Wagon FWD: LS1, L200 = L61 M5/A4; LS2, L300 = L81 A4`,
      Outlook: `
        2007-2010 5GZER SUV FWD/AWD: XE, XR = LLT A6`,
      'S-Series': `
        1997-2002 1G8ZH5 Sedan/Coupe FWD: SL, SL1, SC1 = L24 M5/A4; SL2, SC2 = LL0 M5/A4`,
      Vue: `
        2002-2007 5GZCZ SUV FWD/AWD: Base = L61 M5/A4; V6, Red Line = L66 A5
        2008-2010 3GSCL SUV FWD: XE = LE5 A4; XR = LY7 A6 FWD/AWD`,
    },
  },

  Tesla: {
    engines: `L1S E - 362 Electric, 3D1 E - 283 Electric, 3D6 E - 425 Electric, 3D7 E - 510 Electric,
      L2S E - 670 Electric`,
    models: {
      'Model 3': `
        2017-2023 5YJ3E Sedan RWD: Standard Range Plus = 3D1 A1; Long Range = 3D6 A1 RWD/AWD; Performance = 3D7 A1 AWD
        2024- 5YJ3F Sedan RWD: Base = 3D1 A1; Long Range = 3D6 A1 RWD/AWD; Performance = 3D7 A1 AWD`,
      'Model S': `
        2012-2015 5YJSA Hatchback RWD: 60, 70, 85 = L1S A1; 85D, P85D = L1S A1 AWD
        2016- 5YJSA Hatchback AWD: 75D, 100D, Long Range = L1S A1; Plaid = L2S A1`,
      'Model X': `
        2016- 5YJXC SUV AWD: 75D, 100D, Long Range = L1S A1; Plaid = L2S A1`,
      'Model Y': `
        2020- 7SAYG SUV AWD: Long Range = 3D6 A1 RWD/AWD; Performance = 3D7 A1`,
    },
  },
};
