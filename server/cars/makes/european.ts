/*
 * Holds the cars of the European makes as compact text, in the notation that readCatalogue in
 * variants.ts takes apart. Under each make, one string lists the engines with their figures, and
 * the models hold one entry for each generation, whose trims name those engines by code. A code is
 * looked up only among the engines of its own make, so AJ200P can have 247 horsepower under Jaguar
 * and 246 under Land Rover. Nothing is computed here: spaces, commas, semicolons, slashes and line
 * breaks are the syntax, and a misplaced one changes which cars come out.
 */
import type { Makes } from '../catalogue.ts';

/**
 * An engine reads code, layout, size, horsepower and, unless it is gasoline, its type. A
 * generation reads years, VIN start, bodies and usual drives, then after the colon its groups,
 * parted by semicolons: trims = engines, transmissions and, if they differ, drives. "2022-" runs
 * on to lastYear. A wrapped line must not begin with four digits and a hyphen, or it starts a new
 * generation. Append new engines at the end of their list, because the position yields the eighth
 * VIN character. Changing a first year or an engine code renames the groups from which
 * applications.ts derives the places of parts.
 */
export const european: Makes = {
  Audi: {
    engines: `AEB I4 1.8 150, AHA V6 2.8 190, AMB I4 1.8 170, AVK V6 3.0 220, BPG I4 2.0 200, BKH V6 3.2 255,
      CAEB I4 2.0 211, CYMC I4 2.0 252, DKWB I4 2.0 248, CNCD I4 2.0 220, CCTA I4 2.0 200, CNTC I4 2.0 220,
      BPY I4 2.0 200, CREC V6 3.0 333, CGXC V6 3.0 310, CALB V6 3.2 270, BHK V6 3.6 280, BAR V8 4.2 350,
      DLZA V6 3.0 335, CGWD V6 3.0 310, CTUC V6 3.0 272, CNRB V6 3.0 240 Diesel, CPMB I4 2.0 220, DNWA I4 2.0 201`,
    models: {
      A3: `
        2006-2013 WAUNF Hatchback FWD: 2.0T, 2.0T Premium = BPY/CCTA M6/A6; 3.2 quattro = BKH A6 AWD
        2015-2020 WAUCC Sedan/Convertible FWD/AWD: Premium, Premium Plus, Prestige = CNTC A6/A7
        2022- WAUGU Sedan FWD/AWD: Premium, Premium Plus = DNWA A7`,
      A4: `
        1997-2001 WAUDB Sedan/Wagon FWD/AWD: 1.8T = AEB M5/A5; 2.8 = AHA M5/A5
        2002-2005 WAULC Sedan/Wagon FWD/AWD: 1.8T = AMB M5/A5/C1; 3.0 = AVK M6/A5
        2006-2008 WAUDF Sedan/Wagon FWD/AWD: 2.0T = BPG M6/A6/C1; 3.2 = BKH A6
        2009-2016 WAUAF Sedan FWD/AWD: Premium, Premium Plus, Prestige = CAEB/CPMB M6/A8/C1
        2017-2025 WAUEN Sedan FWD/AWD: Premium, Premium Plus, Prestige = CYMC/DKWB M6/A7`,
      A6: `
        1998-2004 WAUED Sedan/Wagon FWD/AWD: 2.8 = AHA A5; 3.0 = AVK A5/C1
        2005-2011 WAUDG Sedan/Wagon FWD/AWD: 3.2 = BKH A6/C1; 4.2 quattro = BAR A6 AWD
        2012-2018 WAUGF Sedan FWD/AWD: 2.0T Premium, 2.0T Premium Plus = CAEB/CYMC A8/C1;
          3.0T Prestige = CGXC/CREC A8 AWD
        2019-2025 WAUL2 Sedan AWD: 45 Premium = DKWB A7; 55 Premium Plus, 55 Prestige = DLZA A7`,
      Q3: `
        2015-2018 WA1BF SUV FWD/AWD: Premium, Premium Plus, Prestige = CCTA A6
        2019-2025 WA1AE SUV AWD: 40 Premium, 45 Premium, 45 Premium Plus = DNWA A8`,
      Q5: `
        2009-2017 WA1LF SUV AWD: 2.0T Premium, 2.0T Premium Plus = CNCD A8; 3.2 Premium = CALB A6;
          3.0T Prestige = CTUC A8
        2018-2024 WA1BN SUV AWD: Premium, Premium Plus, Prestige = DKWB A7`,
      Q7: `
        2007-2015 WA1LG SUV AWD: 3.6 Premium = BHK A6; 3.0T Premium, 3.0T Prestige = CGWD A8; TDI Premium = CNRB A8
        2017- WA1LA SUV AWD: 45 Premium = CYMC A8; 55 Premium Plus, 55 Prestige = CREC/DLZA A8`,
    },
  },

  BMW: {
    engines: `M44 I4 1.9 138, M52 I6 2.8 193, M54B25 I6 2.5 184, M54B30 I6 3.0 225, N52B30 I6 3.0 230,
      N54B30 I6 3.0 300, N55B30 I6 3.0 300, N20B20 I4 2.0 240, N26B20 I4 2.0 180, B46B20 I4 2.0 248, B58B30 I6 3.0 382,
      M62 V8 4.4 282, N62B44 V8 4.4 325, N62B48 V8 4.8 360, N63B44 V8 4.4 445, M57 I6 3.0 265 Diesel, S54 I6 3.2 333,
      S65 V8 4.0 414, M62B46 V8 4.6 340, B58-M I6 3.0 335`,
    models: {
      '1 Series': `
        2008-2013 WBAUC Coupe/Convertible RWD: 128i = N52B30 M6/A6; 135i = N54B30/N55B30 M6/A6/A7`,
      '3 Series': `
        1997-1998 WBACD Sedan/Coupe/Convertible RWD: 318i = M44 M5/A4; 328i = M52 M5/A4
        1999-2000 WBAAM Sedan RWD: 323i, 328i = M52 M5/A4/A5
        2001-2005 WBAEV Sedan/Coupe/Convertible RWD: 325i = M54B25 M5/A5; 325xi = M54B25 M5/A5 AWD; 330i = M54B30 M5/A5;
          330xi = M54B30 M5/A5 AWD; M3 = S54 M6
        2006-2011 WBAVA Sedan/Coupe/Convertible RWD: 325i, 328i = N52B30 M6/A6; 328xi = N52B30 M6/A6 AWD;
          335i = N54B30/N55B30 M6/A6; M3 = S65 M6/A7
        2012-2018 WBA3A Sedan/Wagon RWD: 320i = N20B20 M6/A8 RWD/AWD; 328i = N20B20/N26B20 M6/A8 RWD/AWD;
          335i = N55B30 M6/A8;
          330i = B46B20 M6/A8 RWD/AWD; 340i = B58-M M6/A8 RWD/AWD
        2019- WBA5R Sedan RWD/AWD: 330i = B46B20 A8; M340i = B58B30 A8`,
      '4 Series': `
        2014-2020 WBA3N Coupe/Convertible RWD/AWD: 428i = N20B20 M6/A8; 435i = N55B30 M6/A8; 430i = B46B20 M6/A8
        2021- WBA53 Coupe/Convertible RWD/AWD: 430i = B46B20 A8; M440i = B58B30 A8`,
      '5 Series': `
        1997-2003 WBADM Sedan RWD: 525i = M54B25 M5/A5; 528i = M52 M5/A4; 530i = M54B30 M5/A5; 540i = M62 M6/A5
        2004-2010 WBANE Sedan RWD: 525i = M54B25/N52B30 M6/A6; 530i = N52B30 M6/A6; 535i = N54B30 M6/A6;
          550i = N62B48 M6/A6
        2011-2016 WBAFR Sedan RWD/AWD: 528i = N20B20 A8; 535i = N55B30 M6/A8; 550i = N63B44 A8
        2017-2023 WBAJA Sedan RWD/AWD: 530i = B46B20 A8; 540i = B58-M A8; M550i = N63B44 A8 AWD`,
      X1: `
        2013-2015 WBAVL SUV RWD/AWD: sDrive28i, xDrive28i = N20B20 A8; xDrive35i = N55B30 A6 AWD
        2016- WBXHT SUV FWD/AWD: sDrive28i, xDrive28i = B46B20 A8`,
      X3: `
        2004-2010 WBXPA SUV AWD: 2.5i = M54B25 M6/A5; 3.0i, 3.0si, xDrive30i = M54B30/N52B30 M6/A5/A6
        2011-2017 5UXWX SUV AWD: xDrive28i = N20B20 A8; xDrive35i = N55B30 A8
        2018-2024 5UXTR SUV RWD/AWD: sDrive30i, xDrive30i = B46B20 A8; M40i = B58B30 A8 AWD`,
      X5: `
        2000-2006 5UXFA SUV AWD: 3.0i = M54B30 M5/A5; 4.4i = M62/N62B44 A5/A6; 4.6is = M62B46 A5
        2007-2013 5UXFE SUV AWD: 3.0si, xDrive30i = N52B30 A6; xDrive35i = N55B30 A8; xDrive35d = M57 A6;
          4.8i = N62B48 A6
        2014-2018 5UXKR SUV RWD: sDrive35i = N55B30 A8; xDrive35i = N55B30 A8 AWD; xDrive50i = N63B44 A8 AWD
        2019- 5UXCR SUV RWD/AWD: sDrive40i, xDrive40i = B58-M A8; xDrive50i, M50i = N63B44 A8 AWD`,
    },
  },

  Fiat: {
    engines: `MultiAir I4 1.4 101, MultiAir-T I4 1.4 135, Tigershark I4 2.4 180`,
    models: {
      '500': `
        2012-2019 3C3CF Hatch-2/Convertible FWD: Pop, Sport, Lounge = MultiAir M5/A6; Abarth = MultiAir-T M5/A6`,
      '500X': `
        2016-2023 ZFBCF SUV FWD/AWD: Pop, Easy, Trekking, Lounge = MultiAir-T M6/A6; Trekking Plus = Tigershark A9`,
    },
  },

  Jaguar: {
    engines: `AJ-V8 V8 4.2 300, AJ-V6 V6 3.0 227, AJ126 V6 3.0 340, AJ200P I4 2.0 247, AJ133 V8 5.0 385,
      GTDI I4 2.0 240`,
    models: {
      'F-Pace': `
        2017-2025 SADCK SUV AWD: 25t, Premium, Prestige = AJ200P A8; 35t, S = AJ126 A8`,
      'X-Type': `
        2002-2008 SAJEA Sedan/Wagon AWD: 2.5, 3.0, Sport = AJ-V6 M5/A5`,
      XF: `
        2009-2015 SAJWA Sedan RWD: Luxury, Premium = AJ-V8/AJ133 A6; 2.0T = GTDI A8; 3.0 = AJ126 A8 RWD/AWD
        2016-2024 SAJBD Sedan RWD/AWD: Premium, Prestige, R-Sport = AJ200P/AJ126 A8`,
    },
  },

  'Land Rover': {
    engines: `AJ126 V6 3.0 340, GTDI I4 2.0 240, AJ200P I4 2.0 246, AJ133 V8 5.0 375, Rover-V8 V8 4.0 188,
      AJ41 V8 4.4 300, B6324S I6 3.2 230, AJ300 I6 3.0 395`,
    models: {
      Defender: `
        2020- SALEX SUV-2/SUV 4WD: Base, S = AJ200P A8; SE, X-Dynamic, X = AJ300 A8`,
      Discovery: `
        1997-2004 SALTY SUV 4WD: SD, SE, HSE = Rover-V8 A4
        2017- SALRG SUV 4WD: SE, HSE = AJ126/AJ200P/AJ300 A8`,
      LR2: `
        2008-2015 SALFP SUV AWD: Base, SE, HSE = B6324S/GTDI A6`,
      'Range Rover Sport': `
        2006-2013 SALSF SUV 4WD: HSE, Luxury = AJ41/AJ133 A6
        2014-2022 SALWR SUV 4WD: SE, HSE, Autobiography = AJ126/AJ133 A8
        2023- SAL1L SUV 4WD: SE, Dynamic SE, Autobiography = AJ300 A8`,
    },
  },

  'Mercedes-Benz': {
    engines: `M111 I4 2.3 148, M112E26 V6 2.6 168, M112E32 V6 3.2 215, M272E30 V6 3.0 228, M272E35 V6 3.5 268,
      M271 I4 1.8 201, M276DE35 V6 3.5 302, M274 I4 2.0 241, M264 I4 2.0 255, M276DE30 V6 3.0 362, M113E43 V8 4.3 275,
      M113E50 V8 5.0 302, M273E55 V8 5.5 382, M278 V8 4.7 402, OM642 V6 3.0 210 Diesel, OM651 I4 2.1 195 Diesel,
      M256 I6 3.0 362, M270 I4 2.0 208, M260 I4 2.0 221, M176 V8 4.0 483, M254 I4 2.0 255, M104 I6 2.8 194,
      M119 V8 5.0 315, OM654 I4 2.0 170 Diesel, M260-C I4 2.0 221`,
    models: {
      'C-Class': `
        1997-2000 WDBHA Sedan RWD: C 230 = M111 A4/A5; C 280 = M104/M112E32 A5
        2001-2007 WDBRF Sedan RWD: C 240 = M112E26 M6/A5 RWD/AWD; C 320 = M112E32 A5 RWD/AWD; C 230 = M271 M6/A5;
          C 280 = M272E30 A7 RWD/AWD
        2008-2014 WDDGF Sedan RWD: C 250 = M271 A7; C 300 = M272E30 M6/A7 RWD/AWD; C 350 = M272E35/M276DE35 A7
        2015-2021 55SWF Sedan RWD/AWD: C 300 = M274/M264 A7/A9; AMG C 43 = M276DE30 A7/A9 AWD
        2022- W1KAF Sedan RWD/AWD: C 300 = M254 A9`,
      CLA: `
        2014-2019 WDDSJ Sedan FWD/AWD: CLA 250 = M270 A7
        2020-2025 W1K5J Sedan FWD/AWD: CLA 250 = M260 A7`,
      'E-Class': `
        1997-2002 WDBJF Sedan RWD: E 320 = M104/M112E32 A5 RWD/AWD; E 430 = M113E43 A5
        2003-2009 WDBUF Sedan RWD: E 320 = M112E32 A5 RWD/AWD; E 350 = M272E35 A7 RWD/AWD; E 500 = M113E50 A5/A7;
          E 320 BlueTEC = OM642 A7
        2010-2016 WDDHF Sedan RWD/AWD: E 350 = M272E35/M276DE35 A7; E 550 = M273E55/M278 A7;
          E 350 BlueTEC = OM642 A7 RWD
        2017-2023 WDDZF Sedan RWD/AWD: E 300, E 350 = M274/M264 A9; E 400 = M276DE30 A9; E 450 = M256 A9 AWD`,
      'GLC-Class': `
        2016-2022 WDC0G SUV RWD/AWD: GLC 300 = M274/M264 A9; AMG GLC 43 = M276DE30 A9 AWD
        2023- W1NKM SUV RWD/AWD: GLC 300 = M254 A9`,
      'GLE-Class': `
        2016-2019 4JGDA SUV RWD/AWD: GLE 350 = M276DE35 A7; GLE 400 = M276DE30 A7 AWD
        2020- 4JGFB SUV RWD/AWD: GLE 350 = M264 A9; GLE 450 = M256 A9 AWD; GLE 580 = M176 A9 AWD`,
      'GLK-Class': `
        2010-2015 WDCGG SUV RWD/AWD: GLK 350 = M272E35/M276DE35 A7; GLK 250 BlueTEC = OM651 A7 AWD`,
      'M-Class': `
        1998-2005 4JGAB SUV AWD: ML 320 = M112E32 A5; ML 430 = M113E43 A5; ML 500 = M113E50 A5
        2006-2011 4JGBB SUV AWD: ML 350 = M272E35 A7; ML 500 = M113E50 A7; ML 320 CDI = OM642 A7
        2012-2015 4JGDA SUV RWD/AWD: ML 350 = M276DE35 A7; ML 350 BlueTEC = OM642 A7 AWD; ML 550 = M278 A7 AWD`,
      'S-Class': `
        1997-1999 WDBGA Sedan RWD: S 320 = M104 A5; S 500 = M119 A5
        2000-2006 WDBNG Sedan RWD/AWD: S 430 = M113E43 A5; S 500 = M113E50 A5/A7
        2007-2013 WDDNG Sedan RWD/AWD: S 550 = M273E55/M278 A7
        2014-2020 WDDUG Sedan RWD/AWD: S 550 = M278 A7/A9; S 450 = M276DE30 A9; S 560 = M176 A9`,
      Sprinter: `
        2010-2018 WD3PE Van RWD: 2500, 3500 = OM642/OM651 A5/A7
        2019- W1W40 Van RWD: 1500, 2500 = M260-C A9; 2500, 3500 = OM642/OM654 A7/A9`,
    },
  },

  MINI: {
    engines: `W10 I4 1.6 115, W11 I4 1.6 163, N12 I4 1.6 118, N14 I4 1.6 172, N16 I4 1.6 121, N18 I4 1.6 181,
      B38 I3 1.5 134, B48 I4 2.0 189`,
    models: {
      Cooper: `
        2002-2006 WMWRC Hatch-2/Convertible FWD: Base = W10 M5/C1; S = W11 M6/A6
        2007-2013 WMWMF Hatch-2/Convertible FWD: Base = N12/N16 M6/A6; S, John Cooper Works = N14/N18 M6/A6
        2014- WMWXM Hatch-2/Hatchback/Convertible FWD: Base = B38 M6/A6/A7; S, John Cooper Works = B48 M6/A6/A7`,
      Countryman: `
        2011-2016 WMWZB SUV FWD: Base = N16 M6/A6; S = N18 M6/A6 FWD/AWD
        2017- WMZYT SUV FWD/AWD: Base = B38 M6/A6/A8; S = B48 M6/A8`,
    },
  },

  Porsche: {
    engines: `M4800 V8 4.5 340, M4801 V8 4.8 385, BFD V6 3.2 247, M5501 V6 3.6 290, CYNB I4 2.0 252, DCB V6 3.0 335,
      M9705 H6 3.8 355, M9603 H6 3.6 315, MA103 H6 3.4 350, MDCKA H6 3.0 379, MCTLA V6 3.0 340`,
    models: {
      '911': `
        1999-2004 WP0AA Coupe/Convertible RWD: Carrera = M9603 M6/A5; Carrera 4S = M9603 M6/A5 AWD
        2005-2011 WP0AB Coupe/Convertible RWD: Carrera, Carrera S = M9705 M6/A5/A7
        2012-2016 WP0AC Coupe/Convertible RWD: Carrera = MA103 M7/A7; Carrera 4 = MA103 M7/A7 AWD
        2017- WP0AD Coupe/Convertible RWD: Carrera, Carrera S = MDCKA M7/A7/A8; Carrera 4S = MDCKA A7/A8 AWD`,
      Cayenne: `
        2003-2010 WP1AA SUV AWD: Base = BFD/M5501 M6/A6; S = M4800/M4801 A6
        2011-2018 WP1AE SUV AWD: Base = M5501 M6/A8; S = M4801 A8
        2019- WP1AY SUV AWD: Base = DCB A8; S = MCTLA A8`,
      Macan: `
        2015- WP1AG SUV AWD: Base = CYNB A7; S, GTS = MCTLA A7`,
    },
  },

  Volkswagen: {
    engines: `ABA I4 2.0 115, AAA V6 2.8 172, AEG I4 2.0 115, AWP I4 1.8 180, ALH I4 1.9 90 Diesel, AFP V6 2.8 174,
      BPR I5 2.5 150, CBTA I5 2.5 170, CCTA I4 2.0 200, CBEA I4 2.0 140 Diesel, CPKA I4 1.8 170, CZTA I4 1.4 150,
      DGXA I4 1.4 147, BPY I4 2.0 200, CNTC I4 2.0 210, DKFA I4 2.0 228, AEB I4 1.8 150, ATQ V6 2.8 190,
      BLV V6 3.6 280, CDVB V6 3.6 276, DGUA I4 2.0 184, EA211 I4 1.5 158, APP E - 201 Electric, DCGA I4 2.0 235,
      BHK V6 3.6 276, CNRB V6 3.0 240 Diesel`,
    models: {
      Atlas: `
        2018-2023 1V2KR SUV FWD/AWD: S, SE = DCGA A8; SE with Technology, SEL, SEL Premium = CDVB A8
        2024- 1V2BR SUV FWD/AWD: SE, SE with Technology, SEL, SEL Premium R-Line = DCGA A8`,
      Beetle: `
        1998-2005 3VWCB Hatch-2/Convertible FWD: GL, GLS = AEG M5/A4; GLS 1.8T, Turbo S = AWP M5/A4; GLS TDI = ALH M5/A4
        2006-2010 3VWPG Hatch-2/Convertible FWD: 2.5, S, SE = BPR M5/A6
        2012-2019 3VWJP Hatch-2/Convertible FWD: 2.5L = CBTA M5/A6; 1.8T, S, SE = CPKA M5/A6;
          R-Line, Turbo = CCTA M6/A6`,
      CC: `
        2009-2017 WVWML Sedan FWD: Sport, R-Line, Luxury = CCTA M6/A6; VR6 4Motion = BLV A6 AWD`,
      Golf: `
        1997-1998 3VWFA Hatchback FWD: GL = ABA M5/A4; GTI VR6 = AAA M5
        1999-2006 9BWGT Hatch-2/Hatchback FWD: GL, GLS = AEG M5/A4; GLS TDI = ALH M5/A4
        2010-2014 WVWAB Hatch-2/Hatchback FWD: 2.5L = CBTA M5/A6; TDI = CBEA M6/A6
        2015-2021 3VWG7 Hatchback FWD: S, SE, SEL = CPKA/CZTA/DGXA M5/M6/A6/A8`,
      GTI: `
        2006-2014 WVWFV Hatch-2/Hatchback FWD: Base, Autobahn = BPY/CCTA M6/A6
        2015-2021 3VW5T Hatchback FWD: S, SE, Autobahn = CNTC/DKFA M6/A6/A7
        2022- WVW38 Hatchback FWD: S, SE, Autobahn = DKFA M6/A7`,
      'ID.4': `
        2021- 1V2GN SUV RWD/AWD: Standard, Pro, Pro S = APP A1`,
      Jetta: `
        1997-1998 3VWRA Sedan FWD: GL, GT, GLS = ABA M5/A4; GLX = AAA M5/A4
        1999-2005 3VWSE Sedan/Wagon FWD: GL, GLS = AEG M5/A4; GLS 1.8T, GLI = AWP M5/A5; GLS TDI = ALH M5/A4;
          GLX = AFP M5/A4
        2006-2010 3VWRJ Sedan/Wagon FWD: S, SE, SEL = BPR/CBTA M5/A6; TDI = CBEA M6/A6; GLI = BPY M6/A6
        2011-2018 3VWDP Sedan FWD: S = AEG M5/A6; SE, SEL = CBTA/CPKA/CZTA M5/A6; TDI = CBEA M6/A6; GLI = CCTA M6/A6
        2019- 3VWC5 Sedan FWD: S, SE, SEL, R-Line = DGXA/EA211 M6/A8; GLI = DKFA M6/A7`,
      Passat: `
        1998-2005 WVWMA Sedan/Wagon FWD: GLS = AEB/AWP M5/A5; GLX = ATQ M5/A5 FWD/AWD
        2006-2010 WVWAK Sedan/Wagon FWD: 2.0T, Komfort = BPY/CCTA M6/A6; 3.6L = BLV A6 FWD/AWD
        2012-2019 1VWBP Sedan FWD: S, SE, SEL = CBTA/CPKA M5/A6; TDI SE = CBEA M6/A6; V6 SEL = CDVB A6
        2020-2022 1VWSA Sedan FWD: S, SE, SEL, R-Line = CPKA A6`,
      Taos: `
        2022- 3VVKX SUV FWD/AWD: S, SE, SEL = EA211 A7/A8`,
      Tiguan: `
        2009-2017 WVGAV SUV FWD/AWD: S, SE, SEL, R-Line = CCTA M6/A6
        2018-2024 3VV2B SUV FWD/AWD: S, SE, SEL, SEL Premium = DGUA A8`,
      Touareg: `
        2004-2010 WVGBC SUV AWD: VR6 = BHK A6; V6 TDI = CNRB A6
        2011-2017 WVGFF SUV AWD: Sport, Lux, Executive = BHK A8; TDI Sport, TDI Lux = CNRB A8`,
    },
  },

  Volvo: {
    engines: `B5234T I5 2.3 236, B5244S I5 2.4 168, B5254T I5 2.5 208, B5254T5 I5 2.5 250, B6304T I6 3.0 300,
      B4204T11 I4 2.0 240, B4204T27 I4 2.0 316, B6324S I6 3.2 235, B8444S V8 4.4 311, B420T2 I4 2.0 247,
      B420T6 I4 2.0 295, B6294T I6 2.9 268, B5244T I5 2.4 197, B4204T35 I4 2.0 400 Hybrid`,
    models: {
      S40: `
        2000-2004 YV1VS Sedan FWD: 1.9T = B5244T A4/A5
        2005-2011 YV1MS Sedan FWD: 2.4i = B5244S M5/A5; T5 = B5254T M6/A5 FWD/AWD`,
      S60: `
        2001-2009 YV1RS Sedan FWD: 2.4 = B5244S M5/A5; 2.5T = B5254T A5 FWD/AWD; T5 = B5234T M5/A5
        2011-2018 YV1FS Sedan FWD: T5, T5 Premier = B5254T5/B4204T11 A6/A8 FWD/AWD; T6 = B6304T A6 AWD
        2019-2025 7JRA2 Sedan FWD: T5 Momentum = B4204T11 A8; T6 R-Design = B4204T27 A8 AWD;
          B5 Core, B5 Plus = B420T2 A8 FWD/AWD`,
      S80: `
        1999-2006 YV1TS Sedan FWD: 2.9, 2.5T = B5254T A5; T6 = B6294T A4
        2007-2016 YV1AS Sedan FWD: 3.2 = B6324S A6; T6 = B6304T A6 AWD; T5 = B5254T5/B4204T11 A8`,
      V70: `
        1998-2000 YV1LW Wagon FWD: Base, GLT = B5244S/B5244T M5/A4; T5 = B5234T M5/A4
        2001-2007 YV1SW Wagon FWD: 2.4 = B5244S M5/A5; 2.5T = B5254T A5; T5 = B5234T M5/A5`,
      XC60: `
        2010-2017 YV4DZ SUV FWD/AWD: 3.2 = B6324S A6; T6 = B6304T A6 AWD; T5 = B4204T11 A8
        2018- YV4A2 SUV FWD/AWD: T5 Momentum = B4204T11 A8; T6 Inscription = B4204T27 A8 AWD;
          B5 Core, B5 Plus = B420T2 A8;
          B6 Ultimate = B420T6 A8 AWD; T8 Recharge = B4204T35 A8 AWD`,
      XC90: `
        2003-2014 YV4CZ SUV FWD/AWD: 2.5T = B5254T A5; 3.2 = B6324S A6; T6 = B6294T A4 AWD; V8 = B8444S A6 AWD
        2016- YV4L1 SUV AWD: T5 Momentum = B4204T11 A8 FWD/AWD; T6 Momentum, T6 Inscription = B4204T27 A8;
          B5 Core = B420T2 A8; B6 Plus, B6 Ultimate = B420T6 A8; T8 Recharge = B4204T35 A8`,
    },
  },
};
