/*
 * Supplies a static table of car makes, each pairing one text list of engines with text rows for
 * its models. Nothing is parsed or checked here: the rows are plain template strings, so the type
 * checker sees the object's shape but not a mistyped engine code inside a string. Model rows refer
 * to engines by code, and those codes belong to their own make: K24Z3 ends in 201 under Acura but
 * 190 under Honda, and K20C4 in 272 against 252. Moving a row to another make therefore needs the
 * matching engine entry there too. The import is type-only and leaves no runtime dependency.
 */
import type { Makes } from '../catalogue.ts';

/**
 * A row gives years, a code, bodies and drives, then after the colon semicolon-separated groups of
 * trims = engines gearboxes. Slashes separate alternatives, and "2022-" leaves the end year open.
 * A drive ending a group narrows or replaces the row's: MDX 2022- is FWD/AWD, but "Type S = J30AC
 * A10 AWD" is AWD only, with J30AC listed as V6 3.0 355. Long rows wrap onto deeper-indented
 * lines, even after "=", so a newline alone doesn't end a row. Years can overlap (Civic coupes,
 * 1999-2000), and a trim can repeat within a row (Highlander 2001-2007), so neither is a unique
 * key.
 */
export const asian: Makes = {
  Acura: {
    engines: `B18B1 I4 1.8 142, B18C1 I4 1.8 170, K20A3 I4 2.0 160, K20A2 I4 2.0 200, J32A1 V6 3.2 225,
      J32A3 V6 3.2 270, C32A6 V6 3.2 200, J35A8 V6 3.5 286, J35Z6 V6 3.5 280, J37A4 V6 3.7 305, K24A2 I4 2.4 200,
      K24Z3 I4 2.4 201, J35A3 V6 3.5 240, J35A5 V6 3.5 265, J37A1 V6 3.7 300, J35Y5 V6 3.5 290, J30AC V6 3.0 355,
      K23A1 I4 2.3 240, J35Z2 V6 3.5 273, K20C4 I4 2.0 272, K24V7 I4 2.4 201, K24W7 I4 2.4 206, J35Y6 V6 3.5 290,
      R20A5 I4 2.0 150, L15CA I4 1.5 200`,
    models: {
      ILX: `
        2013-2015 19VDE1 Sedan FWD: Base, Premium = R20A5 A5; 2.4L = K24Z3 M6
        2016-2022 19UDE2 Sedan FWD: Base, Premium, Technology = K24V7 A8`,
      Integra: `
        1997-2001 JH4DC4 Coupe FWD: RS, LS, GS = B18B1 M5/A4; GS-R = B18C1 M5
        1997-2001 JH4DB7 Sedan FWD: LS, GS = B18B1 M5/A4; GS-R = B18C1 M5
        2023- 19UDE4 Hatchback FWD: Base = L15CA C1; A-Spec, A-Spec Technology = L15CA M6/C1`,
      MDX: `
        2001-2006 2HNYD1 SUV AWD: Base, Touring = J35A3/J35A5 A5
        2007-2013 2HNYD2 SUV AWD: Base, Technology, Advance = J37A1 A5/A6
        2014-2020 5FRYD3 SUV FWD/AWD: Base, Technology, Advance = J35Y5 A6/A9
        2022- 5J8YE1 SUV FWD/AWD: Base, Technology, A-Spec, Advance = J35Y5 A10; Type S = J30AC A10 AWD`,
      RDX: `
        2007-2012 5J8TB1 SUV AWD: Base, Technology = K23A1 A5
        2013-2018 5J8TB3 SUV FWD/AWD: Base, Technology, Advance = J35Z2 A6
        2019- 5J8TC1 SUV FWD/AWD: Base, Technology, A-Spec, Advance = K20C4 A10`,
      RSX: `
        2002-2006 JH4DC5 Coupe FWD: Base = K20A3 M5/A5; Type-S = K20A2 M6`,
      TL: `
        1997-1998 JH4UA3 Sedan FWD: 3.2 = C32A6 A4
        1999-2003 19UUA5 Sedan FWD: 3.2, 3.2 Type-S = J32A1 A5
        2004-2008 19UUA6 Sedan FWD: Base = J32A3 M6/A5; Type-S = J35A8 M6/A5
        2009-2014 19UUA8 Sedan FWD: Base, Technology = J35Z6 A5/A6; SH-AWD = J37A4 M6/A5 AWD`,
      TLX: `
        2015-2020 19UUB1 Sedan FWD: Base, Technology = K24W7 A8; V6 Technology, V6 Advance = J35Y6 A9 FWD/AWD
        2021-2025 19UUB5 Sedan FWD/AWD: Base, Technology, A-Spec, Advance = K20C4 A10; Type S = J30AC A10 AWD`,
      TSX: `
        2004-2008 JH4CL9 Sedan FWD: Base = K24A2 M6/A5
        2009-2014 JH4CU2 Sedan FWD: Base, Technology = K24Z3 M6/A5; V6 = J35Z6 A5`,
    },
  },

  Genesis: {
    engines: `Theta-20T I4 2.0 252, Lambda-33T V6 3.3 365, Lambda-38 V6 3.8 311, Theta-25T I4 2.5 300,
      Lambda-35T V6 3.5 375`,
    models: {
      G70: `
        2019-2023 KMTG34 Sedan RWD/AWD: 2.0T, 2.0T Advanced = Theta-20T A8; 3.3T, 3.3T Sport = Lambda-33T A8
        2024- KMTG34 Sedan RWD/AWD: 2.5T, Sport Prestige = Theta-25T A8; 3.3T = Lambda-33T A8`,
      G80: `
        2017-2020 KMHGN4 Sedan RWD/AWD: 3.8 = Lambda-38 A8; 3.3T Sport = Lambda-33T A8
        2021- KMTGB4 Sedan RWD/AWD: 2.5T = Theta-25T A8; 3.5T = Lambda-35T A8 AWD`,
      GV70: `
        2022- KMUMA SUV AWD: 2.5T, 2.5T Advanced = Theta-25T A8; 3.5T Sport = Lambda-35T A8`,
    },
  },

  Honda: {
    engines: `D16Y7 I4 1.6 106, D16Y8 I4 1.6 127, B16A2 I4 1.6 160, D17A1 I4 1.7 115, D17A2 I4 1.7 127,
      K20A3 I4 2.0 160, R18A1 I4 1.8 140, K20Z3 I4 2.0 197, R18Z1 I4 1.8 143, K24Z7 I4 2.4 205, K20C2 I4 2.0 158,
      L15B7 I4 1.5 174, K20C1 I4 2.0 306, F22B1 I4 2.2 145, F23A1 I4 2.3 150, J30A1 V6 3.0 200, K24A4 I4 2.4 160,
      J30A4 V6 3.0 240, K24Z3 I4 2.4 190, J35Z2 V6 3.5 271, K24W1 I4 2.4 185, J35Y1 V6 3.5 278, L15BE I4 1.5 192,
      K20C4 I4 2.0 252, LFB1 I4 2.0 212 Hybrid, LFC2 I4 2.0 204 Hybrid, B20B4 I4 2.0 126, K24A1 I4 2.4 160,
      K24Z1 I4 2.4 166, K24Z6 I4 2.4 180, K24W9 I4 2.4 184, J35A4 V6 3.5 240, J35A1 V6 3.5 210, J35A6 V6 3.5 255,
      J35Z8 V6 3.5 250, J35Y6 V6 3.5 280, L15A1 I4 1.5 109, L15A7 I4 1.5 117, L15B1 I4 1.5 130, J35A9 V6 3.5 247,
      R18Z9 I4 1.8 141, LDA3 I4 1.3 98 Hybrid, LEB8 I4 1.5 151 Hybrid, L15BY I4 1.5 190, J35Y8 V6 3.5 285`,
    models: {
      Accord: `
        1997-1997 1HGCD5 Sedan/Coupe FWD: DX, LX, EX, SE = F22B1 M5/A4
        1998-2002 1HGCG Sedan/Coupe FWD: DX, LX, SE, EX = F23A1 M5/A4; LX V6, EX V6 = J30A1 A4
        2003-2007 1HGCM Sedan/Coupe FWD: DX, LX, SE, EX = K24A4 M5/A5; LX V6 = J30A4 A5; EX V6 = J30A4 M6/A5
        2008-2012 1HGCP Sedan FWD: LX, SE, EX, EX-L = K24Z3 M5/A5; EX V6, EX-L V6 = J35Z2 A5
        2008-2012 1HGCS Coupe FWD: LX-S, EX, EX-L = K24Z3 M5/A5; EX-L V6 = J35Z2 M6/A5
        2013-2017 1HGCR Sedan FWD: LX, Sport, EX = K24W1 M6/C1; EX-L = K24W1 C1; EX-L V6, Touring = J35Y1 A6
        2013-2017 1HGCT Coupe FWD: LX-S, EX, EX-L = K24W1 M6/C1; EX-L V6, Touring = J35Y1 M6/A6
        2018-2022 1HGCV Sedan FWD: LX, Sport, EX, EX-L = L15BE C1; Sport 2.0T, Touring 2.0T = K20C4 A10;
          Hybrid, Hybrid EX, Hybrid Touring = LFB1 C1
        2023- 1HGCY Sedan FWD: LX, EX = L15BE C1; Sport Hybrid, EX-L Hybrid, Touring Hybrid = LFC2 C1`,
      Civic: `
        1997-2000 2HGEJ Sedan FWD: DX, LX = D16Y7 M5/A4; EX = D16Y8 M5/A4
        1997-2000 1HGEJ Coupe FWD: DX, HX = D16Y7 M5/A4; EX = D16Y8 M5/A4
        1999-2000 1HGEM Coupe FWD: Si = B16A2 M5
        2001-2005 2HGES Sedan FWD: DX, LX = D17A1 M5/A4; EX = D17A2 M5/A4
        2001-2005 1HGEM Coupe FWD: DX, LX = D17A1 M5/A4; EX = D17A2 M5/A4
        2002-2005 SHHEP Hatch-2 FWD: Si = K20A3 M5
        2006-2011 2HGFA Sedan FWD: DX, LX, EX, EX-L = R18A1 M5/A5; Si = K20Z3 M6
        2006-2011 2HGFG Coupe FWD: DX, LX, EX, EX-L = R18A1 M5/A5; Si = K20Z3 M6
        2012-2015 19XFB Sedan FWD: LX = R18Z1 M5/A5/C1; SE, EX, EX-L = R18Z1 A5/C1; Si = K24Z7 M6
        2012-2015 2HGFG Coupe FWD: LX = R18Z1 M5/A5/C1; EX, EX-L = R18Z1 A5/C1; Si = K24Z7 M6
        2016-2021 2HGFC Sedan FWD: LX, Sport, EX = K20C2 M6/C1; EX-T, EX-L, Touring = L15B7 C1; Si = L15B7 M6
        2017-2021 SHHFK Hatchback FWD: LX, Sport, EX, Sport Touring = L15B7 M6/C1; Type R = K20C1 M6
        2022- 2HGFE Sedan FWD: LX, Sport = K20C2 C1; EX, Touring = L15B7 C1; Si = L15B7 M6
        2022- 19XFL Hatchback FWD: LX, Sport = K20C2 M6/C1; EX-L, Sport Touring = L15B7 M6/C1; Type R = K20C1 M6`,
      'CR-V': `
        1997-2001 JHLRD1 SUV FWD/AWD: LX, EX, SE = B20B4 M5/A4
        2002-2006 JHLRD7 SUV FWD/AWD: LX, EX, SE = K24A1 M5/A5
        2007-2011 5J6RE SUV FWD/AWD: LX, SE, EX, EX-L = K24Z1/K24Z6 A5
        2012-2016 5J6RM SUV FWD/AWD: LX, SE, EX, EX-L, Touring = K24Z7/K24W9 A5/C1
        2017-2022 2HKRW SUV FWD/AWD: LX = K24W9/L15BY C1; EX, EX-L, Touring = L15BY C1; Hybrid EX = LFB1 C1 AWD
        2023- 2HKRS SUV FWD/AWD: LX, EX, EX-L = L15BY C1; Sport Hybrid, Sport Touring Hybrid = LFC2 C1`,
      Element: `
        2003-2011 5J6YH SUV FWD/AWD: DX, LX, EX, SC = K24A4 M5/A5`,
      Fit: `
        2007-2008 JHMGD Hatchback FWD: Base, Sport = L15A1 M5/A5
        2009-2013 JHMGE Hatchback FWD: Base, Sport = L15A7 M5/A5
        2015-2020 3HGGK Hatchback FWD: LX, Sport, EX, EX-L = L15B1 M6/C1`,
      'HR-V': `
        2016-2022 3CZRU SUV FWD/AWD: LX, Sport, EX, EX-L = R18Z9 M6/C1
        2023- 3CZRZ SUV FWD/AWD: LX, Sport, EX-L = K20C2 C1`,
      Insight: `
        2010-2014 JHMZE Hatchback FWD: Base, LX, EX = LDA3 C1
        2019-2022 19XZE Sedan FWD: LX, EX, Touring = LEB8 C1`,
      Odyssey: `
        1997-1998 JHMRA Minivan FWD: LX, EX = F22B1/F23A1 A4
        1999-2004 5FNRL1 Minivan FWD: LX, EX, EX-L = J35A1/J35A4 A4/A5
        2005-2010 5FNRL3 Minivan FWD: LX, EX, EX-L, Touring = J35A6 A5
        2011-2017 5FNRL5 Minivan FWD: LX, EX, EX-L, Touring, Touring Elite = J35Z8 A5/A6
        2018- 5FNRL6 Minivan FWD: LX, EX, EX-L, Touring, Elite = J35Y6 A9/A10`,
      Passport: `
        2019-2025 5FNYF8 SUV FWD/AWD: Sport, EX-L, Touring, Elite = J35Y6 A9
        2026- 5FNYF9 SUV AWD: RTL, TrailSport, TrailSport Elite = J35Y8 A10`,
      Pilot: `
        2003-2008 2HKYF1 SUV FWD/AWD: LX, EX, EX-L, SE = J35A4 A5
        2009-2015 5FNYF4 SUV FWD/AWD: LX, EX, EX-L, Touring = J35Z8 A5
        2016-2022 5FNYF6 SUV FWD/AWD: LX, EX, EX-L, Touring, Elite = J35Y6 A6/A9
        2023- 5FNYG1 SUV FWD/AWD: Sport, EX-L, Touring, TrailSport, Elite = J35Y8 A10`,
      Ridgeline: `
        2006-2014 5FPYK1 Double AWD: RT, RTS, RTL, Sport = J35A9 A5
        2017- 5FPYK3 Double FWD/AWD: RT, Sport, RTL, RTL-E, Black Edition = J35Y6 A6/A9`,
    },
  },

  Hyundai: {
    engines: `G4GR I4 1.8 130, G4GC I4 2.0 138, G4EC I4 1.5 92, G4ED I4 1.6 110, G4NB I4 1.8 148, G4NC I4 2.0 147,
      G4NH I4 2.0 147, G4FD I4 1.6 138, G4FJ I4 1.6 201, G4JP I4 2.0 137, G6BA V6 2.7 170, G4KC I4 2.4 162,
      G6DB V6 3.3 234, G4KE I4 2.4 198, G4KJ I4 2.4 185, G4KH I4 2.0 274, G4KN I4 2.5 191, G4FP I4 1.6 180,
      G6DC V6 3.5 276, G6DH V6 3.3 290, G4KM I4 2.5 187, G6DN V6 3.8 291, G4FG I4 1.6 120, EM07 E - 225 Electric,
      EM16 E - 201 Electric, G4FL I4 1.6 139 Hybrid, G4KP I4 2.5 281, G4FT I4 1.6 226 Hybrid, G6BV V6 2.5 170,
      G4JS I4 2.4 149, G4KD I4 2.0 165`,
    models: {
      Accent: `
        1997-1999 KMHVD1 Sedan/Hatch-2 FWD: L, GS, GL = G4EC M5/A4
        2000-2005 KMHCG4 Sedan/Hatch-2 FWD: L, GS, GL = G4EC/G4ED M5/A4
        2006-2011 KMHCN4 Sedan/Hatch-2 FWD: GS, GLS, SE = G4ED M5/A4
        2012-2017 KMHCT4 Sedan/Hatchback FWD: GS, GLS, SE, Sport = G4FD M6/A6
        2018-2022 3KPC2 Sedan FWD: SE, SEL, Limited = G4FG M6/A6/C1`,
      Elantra: `
        1997-2000 KMHJF2 Sedan/Wagon FWD: Base, GLS = G4GR/G4GC M5/A4
        2001-2006 KMHDN4 Sedan/Hatchback FWD: GLS, GT, Limited = G4GC M5/A4
        2007-2010 KMHDU4 Sedan FWD: GLS, SE, Limited = G4GC M5/A4
        2011-2016 5NPDH4 Sedan FWD: GLS, SE, Limited = G4NB M6/A6; Sport = G4NC M6/A6
        2017-2020 KMHD84 Sedan FWD: SE, SEL, Value Edition, Limited = G4NH M6/A6/C1; Sport = G4FJ M6/A7
        2021- KMHLM4 Sedan FWD: SE, SEL, Limited = G4NH C1; N Line = G4FJ M6/A7; Hybrid Blue, Hybrid Limited = G4FL A6`,
      'Ioniq 5': `
        2022- KM8KN SUV RWD/AWD: SE Standard Range, SE, SEL, Limited = EM07 A1`,
      Kona: `
        2018-2023 KM8K1 SUV FWD/AWD: SE, SEL = G4NH A6/C1; Limited, Ultimate = G4FJ A7
        2019-2023 KM8K2 SUV FWD: Electric SEL, Electric Limited = EM16 A1
        2024- KM8HA SUV FWD/AWD: SE, SEL = G4NH C1; N Line, Limited = G4FJ A8`,
      Palisade: `
        2020-2025 KM8R1 SUV FWD/AWD: SE, SEL, Limited, Calligraphy = G6DN A8`,
      'Santa Fe': `
        2001-2006 KM8SB1 SUV FWD/AWD: Base, GL = G4JS M5/A4; GLS, LX, Limited = G6BA A4
        2007-2012 5NMSG1 SUV FWD/AWD: GLS = G6BA/G4KE M5/A4/A6; SE, Limited = G6DB/G6DC A5/A6
        2013-2018 5XYZU SUV FWD/AWD: Sport = G4KJ A6; Sport 2.0T = G4KH A6; GLS, SE, Limited, Ultimate = G6DH A6
        2019-2023 5NMS2 SUV FWD/AWD: SE, SEL = G4KJ/G4KM A8; Limited, Calligraphy = G4KH/G4KP A8
        2024- 5NMP2 SUV FWD/AWD: SE, SEL, XRT, Limited, Calligraphy = G4KP A8; Hybrid SEL, Hybrid Limited = G4FT A6`,
      Sonata: `
        1997-1998 KMHCF2 Sedan FWD: Base, GL = G4JP M5/A4
        1999-2005 KMHWF2 Sedan FWD: Base, GL = G4JS M5/A4; GLS, LX = G6BV/G6BA M5/A4
        2006-2010 5NPET4 Sedan FWD: GL, GLS = G4KC M5/A4; LX, SE, Limited = G6DB A5
        2011-2014 5NPEB4 Sedan FWD: GLS, SE, Limited = G4KE M6/A6; SE 2.0T, Limited 2.0T = G4KH A6
        2015-2019 5NPE24 Sedan FWD: SE, SEL, Sport, Limited = G4KJ A6; Eco = G4FJ A7;
          Sport 2.0T, Limited 2.0T = G4KH A6/A8
        2020- 5NPEG4 Sedan FWD: SE, SEL = G4KN A8; SEL Plus, Limited = G4FP A8; N Line = G4KP A8`,
      Tucson: `
        2005-2009 KM8JM1 SUV FWD/AWD: GL, GLS = G4GC M5/A4; GLS, LX, Limited = G6BA A4
        2010-2015 KM8JU3 SUV FWD/AWD: GL = G4KD M5/A6; GLS, SE, Limited = G4KE A6
        2016-2021 KM8J3 SUV FWD/AWD: SE, SEL, Value = G4NC A6; Eco, Sport, Limited = G4FJ A7
        2022- 5NMJF SUV FWD/AWD: SE, SEL, XRT, Limited = G4KN A8; Blue Hybrid, Hybrid Limited = G4FT A6 AWD`,
      Veloster: `
        2012-2017 KMHTC6 Hatchback FWD: Base = G4FD M6/A6; Turbo, R-Spec = G4FJ M6/A7
        2019-2022 KMHTG6 Hatchback FWD: 2.0, 2.0 Premium = G4NH M6/A6; Turbo, Turbo Ultimate = G4FJ M6/A7`,
    },
  },

  Infiniti: {
    engines: `VQ35DE V6 3.5 260, VQ35HR V6 3.5 306, VQ37VHR V6 3.7 328, VQ30DE V6 3.0 190, VR30DDTT V6 3.0 300,
      VQ35DD V6 3.5 295, VK56DE V8 5.6 320, VK56VD V8 5.6 400, VG33E V6 3.3 168, M274 I4 2.0 208`,
    models: {
      FX35: `
        2003-2008 JNRAS SUV RWD/AWD: Base = VQ35DE A5
        2009-2012 JN8AS1 SUV RWD/AWD: Base, Limited Edition = VQ35HR A7`,
      G35: `
        2003-2006 JNKCV5 Sedan/Coupe RWD: Base, Sport = VQ35DE M6/A5
        2007-2008 JNKBV6 Sedan RWD: Base, Journey, Sport = VQ35HR M6/A5; x = VQ35HR A5 AWD`,
      G37: `
        2008-2013 JNKCV6 Sedan/Coupe RWD: Base, Journey, Sport = VQ37VHR M6/A7; x = VQ37VHR A7 AWD`,
      I30: `
        1997-2001 JNKCA2 Sedan FWD: Base, Touring = VQ30DE M5/A4`,
      Q50: `
        2014-2015 JN1BV7 Sedan RWD/AWD: Base, Premium, Sport = VQ37VHR A7
        2016-2024 JN1EV7 Sedan RWD/AWD: 2.0t = M274 A7; 3.0t Luxe, 3.0t Sport, Red Sport 400 = VR30DDTT A7`,
      QX4: `
        1997-2003 JNRAR0 SUV RWD/4WD: Base = VG33E/VQ35DE A4`,
      QX56: `
        2004-2010 5N3AA0 SUV RWD/4WD: Base = VK56DE A5
        2011-2013 JN8AZ2 SUV RWD/4WD: Base = VK56VD A7`,
      QX60: `
        2014-2020 5N1AL0 SUV FWD/AWD: Base, Pure, Luxe = VQ35DE/VQ35DD C1
        2022- 5N1DL1 SUV FWD/AWD: Pure, Luxe, Sensory, Autograph = VQ35DD A9`,
    },
  },

  Kia: {
    engines: `G4GC I4 2.0 138, G4EE I4 1.6 110, G4FD I4 1.6 138, G4FG I4 1.6 120, G4KC I4 2.4 161, G6EA V6 2.7 190,
      G4KE I4 2.4 200, G4KH I4 2.0 274, G4KJ I4 2.4 192, G4FJ I4 1.6 178, G4NH I4 2.0 147, G4NB I4 1.8 148,
      G4KD I4 2.0 156, G4FP I4 1.6 180, G4KP I4 2.5 290, G6CU V6 3.5 192, G6DA V6 3.8 242, G6DC V6 3.5 276,
      G6DF V6 3.3 290, G6DN V6 3.8 291, FE-DOHC I4 2.0 130, G6DB V6 3.3 242, G4KN I4 2.5 191, G6BA V6 2.7 173,
      BFD I4 1.8 125, G4FT I4 1.6 227 Hybrid, EM17 E - 225 Electric, G4LE I4 1.6 139 Hybrid, G4NC I4 2.0 164`,
    models: {
      EV6: `
        2022- KNDC3 SUV RWD/AWD: Light, Wind, GT-Line = EM17 A1`,
      Forte: `
        2010-2013 KNAFU4 Sedan FWD: LX, EX = G4KD M5/A4/A6; SX = G4KE M6/A6
        2014-2018 KNAFX4 Sedan FWD: LX = G4NB M6/A6; EX, S = G4NC A6
        2019-2024 3KPF2 Sedan FWD: FE, LXS, GT-Line, EX = G4NH M6/C1; GT = G4FJ M6/A7`,
      K5: `
        2021- 5XXG1 Sedan FWD: LX, LXS, GT-Line, EX = G4FP A8 FWD/AWD; GT = G4KP A8`,
      Niro: `
        2017-2022 KNDCB SUV FWD: FE, LX, EX, Touring = G4LE A6
        2023- KNDCP SUV FWD: LX, EX, SX = G4LE A6`,
      Optima: `
        2001-2006 KNAGD1 Sedan FWD: LX, SE, EX = G4KC M5/A4; LX V6, EX V6 = G6BA A4
        2007-2010 KNAGE1 Sedan FWD: LX, EX, SX = G4KC M5/A5; LX V6, EX V6 = G6EA A5
        2011-2015 5XXGM4 Sedan FWD: LX, EX = G4KE M6/A6; SX, SXL = G4KH A6
        2016-2020 5XXGT4 Sedan FWD: LX, S, EX = G4KJ A6; LX 1.6T = G4FJ A7; SX = G4KH A6`,
      Rio: `
        2001-2005 KNADC1 Sedan/Wagon FWD: Base, Cinco = G4EE M5/A4
        2006-2011 KNADE1 Sedan/Hatchback FWD: Base, LX, SX = G4EE M5/A4
        2012-2017 KNADM4 Sedan/Hatchback FWD: LX, EX, SX = G4FD M6/A6
        2018-2023 3KPA2 Sedan/Hatchback FWD: LX, S, EX = G4FG M6/A6/C1`,
      Sedona: `
        2002-2005 KNDUP1 Minivan FWD: LX, EX = G6CU A5
        2006-2014 KNDMB2 Minivan FWD: LX, EX = G6DA/G6DC A5/A6
        2015-2021 KNDMB5 Minivan FWD: L, LX, EX, SX = G6DF A6/A8`,
      Sorento: `
        2003-2009 KNDJC7 SUV RWD/4WD: Base, LX, EX = G6CU/G6DB/G6DA M5/A5
        2011-2015 5XYKT SUV FWD/AWD: LX = G4KE/G4KJ M6/A6; EX, SX = G6DC/G6DF A6
        2016-2020 5XYPG SUV FWD/AWD: L, LX = G4KJ A6; EX, SX = G4KH/G6DF A6/A8
        2021- 5XYRG SUV FWD/AWD: LX, S = G4KN A8; EX, SX, X-Line = G4KP A8; Hybrid S, Hybrid EX = G4FT A6`,
      Soul: `
        2010-2013 KNDJT2 Wagon FWD: Base = G4FD M5/A6; Plus, Exclaim, Sport = G4GC M5/A4
        2014-2019 KNDJN2 Wagon FWD: Base = G4FD M6/A6; Plus, Exclaim = G4NC A6
        2020-2025 KNDJ2 Wagon FWD: LX, S, X-Line, EX, GT-Line = G4NH M6/C1`,
      Spectra: `
        2000-2004 KNAFB1 Sedan/Hatchback FWD: Base, GS, GSX, LS = BFD M5/A4
        2005-2009 KNAFE1 Sedan/Hatchback FWD: LX, EX, SX = G4GC M5/A4`,
      Sportage: `
        1997-2002 KNDJB7 SUV RWD/4WD: Base, EX = FE-DOHC M5/A4
        2005-2010 KNDJF7 SUV FWD/4WD: LX = G4GC M5/A4; LX V6, EX V6 = G6BA A4
        2011-2016 KNDPB3 SUV FWD/AWD: LX, EX = G4KE/G4KJ M6/A6; SX = G4KH A6
        2017-2022 KNDPM3 SUV FWD/AWD: LX, S, EX = G4KJ A6; SX Turbo = G4KH A6
        2023- 5XYK6 SUV FWD/AWD: LX, EX, SX, X-Line, X-Pro = G4KN A8; Hybrid LX, Hybrid EX = G4FT A6`,
      Telluride: `
        2020-2025 5XYP3 SUV FWD/AWD: LX, S, EX, SX = G6DN A8`,
    },
  },

  Lexus: {
    engines: `1MZ-FE V6 3.0 210, 3MZ-FE V6 3.3 225, 2GR-FE V6 3.5 272, 2GR-FKS V6 3.5 302, 2JZ-GE I6 3.0 220,
      4GR-FSE V6 2.5 204, 2GR-FSE V6 3.5 306, 8AR-FTS I4 2.0 241, 2UZ-FE V8 4.7 235, 1UR-FE V8 4.6 301,
      2GR-FXE V6 3.5 295 Hybrid, T24A-FTS I4 2.4 275, 3UZ-FE V8 4.3 300, 2ZR-FXE I4 1.8 134 Hybrid`,
    models: {
      'CT 200h': `
        2011-2017 JTHKD Hatchback FWD: Base, Premium, F Sport = 2ZR-FXE C1`,
      'ES 300': `
        1997-2003 JT8BF2 Sedan FWD: Base = 1MZ-FE A4/A5`,
      'ES 330': `
        2004-2006 JTHBA3 Sedan FWD: Base = 3MZ-FE A5`,
      'ES 350': `
        2007-2012 JTHBJ4 Sedan FWD: Base = 2GR-FE A6
        2013-2018 JTHBK1 Sedan FWD: Base = 2GR-FE A6
        2019-2025 58ABZ1 Sedan FWD: Base, Luxury, Ultra Luxury, F Sport = 2GR-FKS A8`,
      'GS 350': `
        2007-2011 JTHBE9 Sedan RWD/AWD: Base = 2GR-FSE A6
        2013-2020 JTHBE1 Sedan RWD/AWD: Base, F Sport = 2GR-FSE/2GR-FKS A6/A8`,
      'GX 460': `
        2010-2023 JTJBM7 SUV 4WD: Base, Premium, Luxury = 1UR-FE A6`,
      'GX 470': `
        2003-2009 JTJBT2 SUV 4WD: Base = 2UZ-FE A5`,
      'IS 250': `
        2006-2013 JTHBK2 Sedan RWD/AWD: Base = 4GR-FSE M6/A6
        2014-2015 JTHBF1 Sedan RWD/AWD: Base, F Sport = 4GR-FSE A6`,
      'IS 300': `
        2001-2005 JTHBD1 Sedan RWD: Base, SportCross = 2JZ-GE M5/A5
        2016-2025 JTHBA1 Sedan RWD: Base, F Sport = 8AR-FTS A8; AWD = 2GR-FKS A6 AWD`,
      'LS 430': `
        2001-2006 JTHBN3 Sedan RWD: Base, Ultra = 3UZ-FE A5/A6`,
      'NX 200t': `
        2015-2017 JTJBAR SUV FWD/AWD: Base, F Sport = 8AR-FTS A6`,
      'NX 350': `
        2022- 2T2GG SUV AWD: Base, Premium, Luxury, F Sport = T24A-FTS A8`,
      'RX 300': `
        1999-2003 JT6HF1 SUV FWD/AWD: Base = 1MZ-FE A4`,
      'RX 330': `
        2004-2006 2T2HA3 SUV FWD/AWD: Base = 3MZ-FE A5`,
      'RX 350': `
        2007-2009 2T2HK3 SUV FWD/AWD: Base = 2GR-FE A5
        2010-2015 2T2BK1 SUV FWD/AWD: Base, F Sport = 2GR-FE A6/A8
        2016-2022 2T2BZM SUV FWD/AWD: Base, F Sport, L = 2GR-FKS A8
        2023- 2T2BAM SUV FWD/AWD: Base, Premium, Luxury, F Sport = T24A-FTS A8`,
      'RX 450h': `
        2010-2022 JTJBC1 SUV FWD/AWD: Base, F Sport = 2GR-FXE C1`,
    },
  },

  Mazda: {
    engines: `FS-DE I4 2.0 130, KL-DE V6 2.5 170, ZM-DE I4 1.6 105, LF-VE I4 2.0 148, L3-VE I4 2.3 160,
      L5-VE I4 2.5 167, L3-VDT I4 2.3 263, PE-VPS I4 2.0 155, PY-VPS I4 2.5 186, PY-VPTS I4 2.5 250, AJ-DE V6 3.0 220,
      MZI-35 V6 3.5 263, MZI-37 V6 3.7 273, BP-4W I4 1.8 140, AJ-V6 V6 3.0 200, Zetec I4 2.0 130, L3-VE-T I4 2.3 153,
      H-TURBO I6 3.3 340, L5-T I4 2.5 171, LF-17 I4 2.0 167`,
    models: {
      '626': `
        1997-2002 1YVGE2 Sedan FWD: DX, LX, ES = FS-DE M5/A4; LX V6, ES V6 = KL-DE M5/A4`,
      'CX-30': `
        2020- 3MVDM SUV FWD/AWD: Base, Select, Preferred, Premium = PY-VPS A6; Turbo Premium = PY-VPTS A6 AWD`,
      'CX-5': `
        2013-2016 JM3KE SUV FWD/AWD: Sport = PE-VPS M6/A6; Touring, Grand Touring = PY-VPS A6
        2017-2025 JM3KF SUV FWD/AWD: Sport, Touring, Grand Touring = PY-VPS A6; Signature = PY-VPTS A6 AWD`,
      'CX-7': `
        2007-2012 JM3ER SUV FWD/AWD: i Sport, i Touring = L5-VE A5; s Touring, s Grand Touring = L3-VDT A6`,
      'CX-9': `
        2007-2015 JM3TB SUV FWD/AWD: Sport, Touring, Grand Touring = MZI-35/MZI-37 A6
        2016-2023 JM3TC SUV FWD/AWD: Sport, Touring, Grand Touring, Signature = PY-VPTS A6`,
      'CX-90': `
        2024- JM3KK SUV AWD: Select, Preferred, Premium, S Premium Plus = H-TURBO A8`,
      Mazda3: `
        2004-2009 JM1BK Sedan/Hatchback FWD: i, i Touring = LF-VE M5/A5; s, s Touring, s Grand Touring = L3-VE M5/A5
        2010-2013 JM1BL Sedan/Hatchback FWD: i Sport, i Touring = LF-VE M5/A5; s Sport, s Grand Touring = L5-VE M6/A5
        2014-2018 3MZBM Sedan/Hatchback FWD: i Sport, i Touring, i Grand Touring = PE-VPS M6/A6; s Grand Touring =
          PY-VPS M6/A6
        2019- 3MZBP Sedan/Hatchback FWD/AWD: Base, Select, Preferred, Premium = PY-VPS A6; 2.5 Turbo = PY-VPTS A6 AWD`,
      Mazda6: `
        2003-2008 1YVHP Sedan/Hatchback FWD: i, i Sport, i Touring = L3-VE M5/A5;
          s, s Sport, s Grand Touring = AJ-DE M5/A6
        2009-2013 1YVHZ Sedan FWD: i SV, i Sport, i Touring = L5-T M6/A5; s Touring, s Grand Touring = MZI-37 A6
        2014-2021 JM1GJ Sedan FWD: Sport, Touring, Grand Touring = PY-VPS M6/A6; Signature = PY-VPTS A6`,
      'MX-5 Miata': `
        1999-2005 JM1NB Convertible RWD: Base, LS = BP-4W M5/A4
        2006-2015 JM1NC Convertible RWD: Sport, Touring, Grand Touring = LF-17 M6/A6
        2016- JM1ND Convertible RWD: Sport, Club, Grand Touring = PE-VPS M6/A6`,
      Protege: `
        1997-1998 JM1BC Sedan FWD: DX, LX, ES = ZM-DE M5/A4
        1999-2003 JM1BJ Sedan/Wagon FWD: DX, LX = ZM-DE M5/A4; ES, Protege5 = FS-DE M5/A4`,
      Tribute: `
        2001-2006 4F2YU SUV FWD/4WD: DX, i = Zetec/L3-VE-T M5/A4; LX, ES, s = AJ-V6 A4
        2008-2011 4F2CY SUV FWD/4WD: i Sport, i Touring = L5-T M5/A6; s Grand Touring = AJ-V6 A6`,
    },
  },

  Mitsubishi: {
    engines: `4G64 I4 2.4 142, 6G72 V6 3.0 195, 4G69 I4 2.4 160, 6G75 V6 3.8 230, 4G94 I4 2.0 120, 4B11 I4 2.0 148,
      4B12 I4 2.4 168, 4B11T I4 2.0 291, 6B31 V6 3.0 227, 4J11 I4 2.0 148, 3A92 I3 1.2 78, 420A I4 2.0 140,
      4G93 I4 1.8 113, PR25DD I4 2.5 181, 4J12 I4 2.4 166, 4B40 I4 1.5 152`,
    models: {
      Eclipse: `
        1997-1999 4A3AK Coupe/Convertible FWD: Base, RS, GS = 420A M5/A4
        2000-2005 4A3AC Coupe/Convertible FWD: RS, GS = 4G64 M5/A4; GT, GTS = 6G72 M5/A4
        2006-2012 4A3AL Coupe/Convertible FWD: GS, SE = 4G69 M5/A4; GT = 6G75 M6/A5`,
      'Eclipse Cross': `
        2018- JA4AT SUV FWD/AWD: ES, LE, SE, SEL = 4B40 C1`,
      Galant: `
        1997-2003 4A3AA Sedan FWD: DE, ES = 4G64 M5/A4; LS, GTZ = 6G72 A4
        2004-2012 4A3AB Sedan FWD: DE, ES, SE = 4G69 A4; LS, GTS, Ralliart = 6G75 A4/A5`,
      Lancer: `
        2002-2007 JA3AJ Sedan FWD: ES, LS, O-Z Rally = 4G94 M5/A4
        2008-2017 JA3AU Sedan FWD: DE, ES, SE = 4B11 M5/C1; GTS, GT = 4B12 M5/C1; Evolution = 4B11T M5/A6 AWD`,
      Mirage: `
        1997-2002 JA3AY Sedan/Coupe FWD: DE, ES, LS = 4G93 M5/A4
        2014-2024 ML32A Hatchback FWD: DE, ES, SE, GT = 3A92 M5/C1`,
      Outlander: `
        2003-2006 JA4LX SUV FWD/AWD: LS, XLS, SE = 4G69 A4
        2007-2013 JA4MS SUV FWD/AWD: ES, SE = 4B12 C1; XLS, GT = 6B31 A6
        2014-2020 JA4AD SUV FWD/AWD: ES, SE, SEL = 4J12 C1; GT = 6B31 A6 AWD
        2022- JA4J4 SUV FWD/AWD: ES, SE, SEL = PR25DD C1`,
      'Outlander Sport': `
        2011-2024 JA4AP SUV FWD/AWD: ES, SE, SEL = 4J11 M5/C1; GT = 4J12 C1`,
    },
  },

  Nissan: {
    engines: `KA24DE I4 2.4 150, GA16DE I4 1.6 115, QG18DE I4 1.8 126, QR25DE I4 2.5 175, VQ30DE V6 3.0 222,
      VQ35DE V6 3.5 265, MR20DE I4 2.0 140, MRA8DE I4 1.8 130, MR20DD I4 2.0 149, MR18DE I4 1.8 122, HR16DE I4 1.6 109,
      PR25DD I4 2.5 188, KR20DDET I4 2.0 248, KR15DDT I3 1.5 201, VG33E V6 3.3 180, VQ40DE V6 4.0 266,
      VQ35DD V6 3.5 284, VQ38DD V6 3.8 310, VK56DE V8 5.6 317, VK56VD V8 5.6 390, MR16DDT I4 1.6 188,
      EM61 E - 107 Electric, EM57 E - 147 Electric, HR16 I4 1.6 122, VQ35HR V6 3.5 306, VQ37VHR V6 3.7 332,
      SR20DE I4 2.0 140, VG30E V6 3.0 151`,
    models: {
      '350Z': `
        2003-2009 JN1AZ3 Coupe/Convertible RWD: Base, Enthusiast, Touring, Track = VQ35DE/VQ35HR M6/A5`,
      '370Z': `
        2009-2020 JN1AZ4 Coupe/Convertible RWD: Base, Touring, Sport, NISMO = VQ37VHR M6/A7`,
      Altima: `
        1997-2001 1N4DL0 Sedan FWD: XE, GXE, SE, GLE = KA24DE M5/A4
        2002-2006 1N4AL1 Sedan FWD: 2.5, 2.5 S, 2.5 SL = QR25DE M5/A4; 3.5 SE, 3.5 SL = VQ35DE M5/A4/A5
        2007-2012 1N4AL2 Sedan/Coupe FWD: 2.5, 2.5 S, 2.5 SL = QR25DE M6/C1; 3.5 SE, 3.5 SR = VQ35DE M6/C1
        2013-2018 1N4AL3 Sedan FWD: 2.5, 2.5 S, 2.5 SV, 2.5 SL = QR25DE C1; 3.5 S, 3.5 SL = VQ35DE C1
        2019- 1N4BL4 Sedan FWD/AWD: 2.5 S, 2.5 SV, 2.5 SR, 2.5 SL = PR25DD C1; 2.0 SR = KR20DDET C1 FWD`,
      Armada: `
        2004-2015 5N1AA0 SUV RWD/4WD: SE, SV, LE, SL, Platinum = VK56DE A5
        2017-2024 JN8AY2 SUV RWD/4WD: SV, SL, Platinum = VK56VD A7`,
      Frontier: `
        1998-2004 1N6DD2 Regular/Double RWD/4WD: XE = KA24DE M5/A4; XE V6, SE V6 = VG33E M5/A4
        2005-2019 1N6AD0 Double RWD/4WD: S, XE = QR25DE M5/A5; SV, SE, SL, PRO-4X = VQ40DE M6/A5
        2020- 1N6ED1 Double RWD/4WD: S, SV, SL, PRO-4X = VQ38DD A9`,
      Juke: `
        2011-2017 JN8AF5 SUV FWD/AWD: S, SV, SL = MR16DDT M6/C1`,
      Kicks: `
        2018-2024 3N1CP5 SUV FWD: S, SV, SR = HR16 C1
        2025- 3N8AP6 SUV FWD/AWD: S, SV, SR = MR20DD C1`,
      Leaf: `
        2011-2012 JN1AZ0 Hatchback FWD: SV, SL = EM61 A1
        2013-2025 1N4AZ0 Hatchback FWD: S, SV, SL, SV Plus, SL Plus = EM57 A1`,
      Maxima: `
        1997-1999 JN1CA2 Sedan FWD: GXE, SE, GLE = VQ30DE M5/A4
        2000-2003 JN1CA3 Sedan FWD: GXE, SE, GLE = VQ30DE/VQ35DE M5/A4
        2004-2008 1N4BA4 Sedan FWD: 3.5 SE, 3.5 SL = VQ35DE M6/A5/C1
        2009-2014 1N4AA5 Sedan FWD: 3.5 S, 3.5 SV = VQ35DE C1
        2016-2023 1N4AA6 Sedan FWD: S, SV, SL, SR, Platinum = VQ35DE C1`,
      Murano: `
        2003-2007 JN8AZ0 SUV FWD/AWD: S, SL, SE = VQ35DE C1
        2009-2014 JN8AZ1 SUV FWD/AWD: S, SV, SL, LE = VQ35DE C1
        2015-2024 5N1AZ2 SUV FWD/AWD: S, SV, SL, Platinum = VQ35DE C1`,
      Pathfinder: `
        1997-2004 JN8AR0 SUV RWD/4WD: XE, SE, LE = VG33E/VQ35DE M5/A4
        2005-2012 5N1AR1 SUV RWD/4WD: S, SE, SV, LE, Silver = VQ40DE A5
        2013-2020 5N1AR2 SUV FWD/4WD: S, SV, SL, Platinum = VQ35DE/VQ35DD C1
        2022- 5N1DR3 SUV FWD/4WD: S, SV, SL, Rock Creek, Platinum = VQ35DD A9`,
      Quest: `
        1997-2002 4N2DN1 Minivan FWD: XE, GXE, SE, GLE = VG30E/VG33E A4
        2004-2009 5N1BV2 Minivan FWD: S, SL, SE = VQ35DE A4/A5
        2011-2017 JN8AE2 Minivan FWD: S, SV, SL, LE = VQ35DE C1`,
      Rogue: `
        2008-2013 JN8AS5 SUV FWD/AWD: S, SV, SL, Krom = QR25DE C1
        2014-2020 5N1AT2 SUV FWD/AWD: S, SV, SL = QR25DE C1
        2021- 5N1AT3 SUV FWD/AWD: S, SV, SL, Platinum = PR25DD/KR15DDT C1`,
      Sentra: `
        1997-1999 1N4AB4 Sedan FWD: Base, XE, GXE, GLE = GA16DE M5/A4; SE = SR20DE M5/A4
        2000-2006 3N1CB5 Sedan FWD: XE, GXE, 1.8, 1.8 S = QG18DE M5/A4; SE-R, SE-R Spec V = QR25DE M6/A4
        2007-2012 3N1AB6 Sedan FWD: 2.0, 2.0 S, 2.0 SL = MR20DE M6/C1; SE-R = QR25DE C1
        2013-2019 3N1AB7 Sedan FWD: S, SV, SR, SL = MRA8DE M6/C1; SR Turbo = MR16DDT M6/C1
        2020- 3N1AB8 Sedan FWD: S, SV, SR = MR20DD C1`,
      Titan: `
        2004-2015 1N6AA0 Double RWD/4WD: XE, SE, S, SV, LE, PRO-4X = VK56DE A5
        2017-2024 1N6AA1 Double RWD/4WD: S, SV, PRO-4X, SL, Platinum = VK56VD A7/A9`,
      Versa: `
        2007-2012 3N1BC1 Sedan/Hatchback FWD: 1.8 S, 1.8 SL = MR18DE M6/A4/C1
        2012-2019 3N1CN7 Sedan FWD: 1.6 S, 1.6 SV, 1.6 SL = HR16DE M5/A4/C1
        2020- 3N1CN8 Sedan FWD: S, SV, SR = HR16 M5/C1`,
      Xterra: `
        2000-2004 5N1ED2 SUV RWD/4WD: XE = KA24DE M5; XE V6, SE = VG33E M5/A4
        2005-2015 5N1AN0 SUV RWD/4WD: X, S, Off Road, SE, PRO-4X = VQ40DE M6/A5`,
    },
  },

  Scion: {
    engines: `1NZ-FE I4 1.5 108, 2AZ-FE I4 2.4 161, 2AR-FE I4 2.5 179, FA20 H4 2.0 200`,
    models: {
      'FR-S': `
        2013-2016 JF1ZN Coupe RWD: Base = FA20 M6/A6`,
      tC: `
        2005-2010 JTKDE Hatch-2 FWD: Base = 2AZ-FE M5/A4
        2011-2016 JTKJF Hatch-2 FWD: Base = 2AR-FE M6/A6`,
      xB: `
        2004-2006 JTLKT Wagon FWD: Base = 1NZ-FE M5/A4
        2008-2015 JTLZE Wagon FWD: Base = 2AZ-FE M5/A4`,
    },
  },

  Subaru: {
    engines: `EJ22 H4 2.2 137, EJ25D H4 2.5 165, EJ251 H4 2.5 165, EJ253 H4 2.5 173, EJ205 H4 2.0 227,
      EJ255 H4 2.5 224, EJ257 H4 2.5 305, FB20 H4 2.0 148, FB25 H4 2.5 175, FB25D H4 2.5 182, EZ30 H6 3.0 245,
      EZ36 H6 3.6 256, FA20F H4 2.0 268, FA24F H4 2.4 260, FB20D H4 2.0 152, FA20D H4 2.0 205, FA24D H4 2.4 228`,
    models: {
      Ascent: `
        2019- 4S4WM SUV AWD: Base, Premium, Limited, Touring = FA24F C1`,
      BRZ: `
        2013-2020 JF1ZC Coupe RWD: Premium, Limited = FA20D M6/A6
        2022- JF1ZD Coupe RWD: Premium, Limited = FA24D M6/A6`,
      Crosstrek: `
        2013-2017 JF2GP Hatchback AWD: 2.0i, 2.0i Premium, 2.0i Limited = FB20 M5/C1
        2018-2023 JF2GT Hatchback AWD: Base, Premium = FB20D M6/C1; Sport, Limited = FB25D C1
        2024- JF2GU Hatchback AWD: Base, Premium = FB20D C1; Sport, Limited, Wilderness = FB25D C1`,
      Forester: `
        1998-2002 JF1SF SUV AWD: L, S = EJ25D/EJ251 M5/A4
        2003-2008 JF1SG SUV AWD: 2.5 X, 2.5 XS, L.L. Bean = EJ251/EJ253 M5/A4; 2.5 XT = EJ255 M5/A4
        2009-2013 JF2SH SUV AWD: 2.5X, 2.5X Premium, 2.5X Limited = EJ253/FB25 M5/A4; 2.5XT Premium = EJ255 A4
        2014-2018 JF2SJ SUV AWD: 2.5i, 2.5i Premium, 2.5i Limited, 2.5i Touring = FB25 M6/C1; 2.0XT Premium = FA20F C1
        2019-2024 JF2SK SUV AWD: Base, Premium, Sport, Limited, Touring = FB25D C1
        2025- JF2SL SUV AWD: Base, Premium, Sport, Limited, Touring = FB25D C1`,
      Impreza: `
        1997-2001 JF1GC Sedan/Coupe AWD: L = EJ22 M5/A4; 2.5 RS = EJ25D/EJ251 M5/A4
        2002-2007 JF1GD Sedan/Wagon AWD: 2.5 i, 2.5 RS, 2.5 TS = EJ251/EJ253 M5/A4
        2008-2011 JF1GE Sedan/Hatchback AWD: 2.5i, 2.5i Premium = EJ253 M5/A4
        2012-2016 JF1GJ Sedan/Hatchback AWD: 2.0i, 2.0i Premium, 2.0i Limited, 2.0i Sport = FB20 M5/C1
        2017-2023 4S3GT Sedan/Hatchback AWD: Base, Premium, Sport, Limited = FB20D M5/C1
        2024- JF1GU Hatchback AWD: Base, Sport = FB20D C1; RS = FB25D C1`,
      Legacy: `
        1997-1999 4S3BD Sedan/Wagon AWD: L, LS = EJ22 M5/A4; GT = EJ25D M5/A4
        2000-2004 4S3BE Sedan/Wagon AWD: L, GT, GT Limited = EJ251 M5/A4
        2005-2009 4S3BL Sedan/Wagon AWD: 2.5i, 2.5i Limited = EJ253 M5/A4; 2.5 GT Limited = EJ255 M5/A5
        2010-2014 4S3BM Sedan AWD: 2.5i, 2.5i Premium, 2.5i Limited = EJ253/FB25 M6/C1; 3.6R = EZ36 A5
        2015-2019 4S3BN Sedan AWD: 2.5i, 2.5i Premium, 2.5i Limited = FB25 C1; 3.6R Limited = EZ36 C1
        2020-2025 4S3BW Sedan AWD: Base, Premium, Sport, Limited = FB25D C1; Limited XT, Touring XT = FA24F C1`,
      Outback: `
        1997-1999 4S3BG Wagon AWD: Base, Limited = EJ25D M5/A4
        2000-2004 4S3BH Wagon AWD: Base, Limited = EJ251 M5/A4; H6-3.0, H6-3.0 VDC = EZ30 A4
        2005-2009 4S4BP Wagon AWD: 2.5i, 2.5i Limited = EJ253 M5/A4; 3.0 R L.L. Bean = EZ30 A5
        2010-2014 4S4BR Wagon AWD: 2.5i, 2.5i Premium, 2.5i Limited = EJ253/FB25 M6/C1; 3.6R Limited = EZ36 A5
        2015-2019 4S4BS Wagon AWD: 2.5i, 2.5i Premium, 2.5i Limited, 2.5i Touring = FB25 C1; 3.6R Limited = EZ36 C1
        2020- 4S4BT Wagon AWD: Base, Premium, Limited, Touring = FB25D C1; Onyx XT, Limited XT, Wilderness = FA24F C1`,
      WRX: `
        2002-2007 JF1GG Sedan/Wagon AWD: Base, Limited, TR = EJ205/EJ255 M5/A4; STI = EJ257 M6
        2008-2014 JF1GV Sedan/Hatchback AWD: Base, Premium, Limited = EJ255 M5; STI = EJ257 M6
        2015-2021 JF1VA Sedan AWD: Base, Premium, Limited = FA20F M6/C1; STI, STI Limited = EJ257 M6
        2022- JF1VB Sedan AWD: Base, Premium, Limited, GT = FA24F M6/C1`,
    },
  },

  Suzuki: {
    engines: `J20A I4 2.0 127, H25A V6 2.5 165, H27A V6 2.7 185, J20B I4 2.0 150, J24B I4 2.4 166`,
    models: {
      'Grand Vitara': `
        1999-2005 JS3TD SUV RWD/4WD: JLS, JLX, LX, EX = H25A M5/A4
        2006-2013 JS3TE SUV RWD/4WD: Base, Premium, Xsport, Luxury = H27A/J24B M5/A4`,
      SX4: `
        2007-2013 JS2YC Sedan/Hatchback FWD: Base, LE, Sport, Crossover = J20A/J20B M5/A4`,
    },
  },

  Toyota: {
    engines: `7A-FE I4 1.8 105, 1ZZ-FE I4 1.8 126, 2ZR-FE I4 1.8 132, 2ZR-FAE I4 1.8 139, M20A-FKS I4 2.0 169,
      5S-FE I4 2.2 133, 1MZ-FE V6 3.0 194, 2AZ-FE I4 2.4 157, 3MZ-FE V6 3.3 225, 2GR-FE V6 3.5 268, 2AR-FE I4 2.5 178,
      A25A-FKS I4 2.5 203, 2GR-FKS V6 3.5 301, 2AR-FXE I4 2.5 200 Hybrid, A25A-FXS I4 2.5 225 Hybrid,
      1NZ-FXE I4 1.5 76 Hybrid, 2ZR-FXE I4 1.8 134 Hybrid, M20A-FXS I4 2.0 196 Hybrid, 3S-FE I4 2.0 120,
      1AZ-FE I4 2.0 148, 5VZ-FE V6 3.4 190, 2RZ-FE I4 2.4 142, 3RZ-FE I4 2.7 150, 1GR-FE V6 4.0 270, 2UZ-FE V8 4.7 273,
      2TR-FE I4 2.7 159, 3UR-FE V8 5.7 381, 1UR-FE V8 4.6 310, V35A-FTS V6 3.4 389, T24A-FTS I4 2.4 278,
      2ZZ-GE I4 1.8 180, 1NZ-FE I4 1.5 106, 1AR-FE I4 2.7 185, 3ZR-FAE I4 2.0 144, V35A-HV V6 3.4 437 Hybrid`,
    models: {
      '4Runner': `
        1997-2002 JT3HN SUV RWD/4WD: Base, SR5, Limited = 3RZ-FE/5VZ-FE M5/A4
        2003-2009 JTEBU1 SUV RWD/4WD: SR5, Sport, Limited = 1GR-FE/2UZ-FE A4/A5
        2010-2024 JTEBU5 SUV RWD/4WD: SR5, Trail, TRD Off-Road, TRD Pro, Limited = 1GR-FE A5
        2025- JTEVA5 SUV RWD/4WD: SR5, TRD Off-Road, Limited, Trailhunter = T24A-FTS A8`,
      Avalon: `
        1997-2004 4T1BF2 Sedan FWD: XL, XLS = 1MZ-FE A4
        2005-2012 4T1BK3 Sedan FWD: XL, XLS, Touring, Limited = 2GR-FE A5/A6
        2013-2018 4T1BK1 Sedan FWD: XLE, XLE Premium, Touring, Limited = 2GR-FE A6;
          Hybrid XLE, Hybrid Limited = 2AR-FXE C1
        2019-2022 4T1BZ1 Sedan FWD: XLE, XSE, Touring, Limited = 2GR-FKS A8; Hybrid XLE, Hybrid Limited = A25A-FXS C1`,
      Camry: `
        1997-2001 4T1BG2 Sedan FWD: CE, LE, XLE = 5S-FE M5/A4; LE V6, XLE V6 = 1MZ-FE M5/A4
        2002-2006 4T1BE3 Sedan FWD: LE, SE, XLE = 2AZ-FE M5/A4/A5; LE V6, SE V6, XLE V6 = 1MZ-FE/3MZ-FE A4/A5
        2007-2011 4T1BE4 Sedan FWD: Base, CE, LE, SE, XLE = 2AZ-FE M5/A5; LE V6, SE V6, XLE V6 = 2GR-FE A6
        2012-2017 4T1BF1 Sedan FWD: L, LE, SE, XLE, XSE = 2AR-FE A6; SE V6, XLE V6, XSE V6 = 2GR-FE A6;
          Hybrid LE, Hybrid XLE = 2AR-FXE C1
        2018-2024 4T1B11 Sedan FWD: L, LE, SE, XLE, XSE = A25A-FKS A8; XLE V6, XSE V6, TRD = 2GR-FKS A8;
          Hybrid LE, Hybrid SE, Hybrid XLE = A25A-FXS C1
        2025- 4T1DAA Sedan FWD/AWD: LE, SE, XLE, XSE = A25A-FXS C1`,
      Celica: `
        1997-1999 JT2DG0 Coupe FWD: ST = 7A-FE M5/A4; GT = 5S-FE M5/A4
        2000-2005 JTDDR3 Coupe FWD: GT = 1ZZ-FE M5/A4; GT-S = 2ZZ-GE M6/A4`,
      'C-HR': `
        2018-2022 NMTKH SUV FWD: LE, XLE, XLE Premium, Limited = 3ZR-FAE C1`,
      Corolla: `
        1997-1997 1NXBB0 Sedan FWD: Base, CE, DX = 7A-FE M5/A4
        1998-2002 1NXBR1 Sedan FWD: VE, CE, S, LE = 1ZZ-FE M5/A4
        2003-2008 1NXBR3 Sedan FWD: CE, S, LE = 1ZZ-FE M5/A4; XRS = 2ZZ-GE M6
        2009-2013 2T1BU4 Sedan FWD: Base, L, LE, S = 2ZR-FE M5/A4; XRS = 2AZ-FE M5/A5
        2014-2019 2T1BUR Sedan FWD: L, LE, S, SE, XLE, XSE = 2ZR-FE M6/C1; LE Eco = 2ZR-FAE C1
        2020- 5YFEPR Sedan FWD: L, LE, XLE = 2ZR-FAE/M20A-FKS C1; SE, XSE = M20A-FKS M6/C1; Hybrid LE = 2ZR-FXE C1
        2019- JTND4R Hatchback FWD: SE, XSE = M20A-FKS M6/C1`,
      'Corolla Cross': `
        2022- 7MUCA SUV FWD/AWD: L, LE, XLE = M20A-FKS C1; Hybrid S, Hybrid SE, Hybrid XSE = M20A-FXS C1 AWD`,
      Highlander: `
        2001-2007 JTEGF2 SUV FWD/4WD: Base, Sport, Limited = 2AZ-FE A4; Base, Sport, Limited = 1MZ-FE/3MZ-FE A4/A5
        2008-2013 5TDBK3 SUV FWD/4WD: Base, SE = 1AR-FE A6; Base, SE, Limited = 2GR-FE A5
        2014-2019 5TDJKR SUV FWD: LE = 1AR-FE A6; LE, XLE, SE, Limited = 2GR-FE/2GR-FKS A6/A8 FWD/AWD
        2020- 5TDGZR SUV FWD/AWD: L, LE, XLE, Limited, Platinum = 2GR-FKS/T24A-FTS A8;
          Hybrid LE, Hybrid XLE, Hybrid Limited =
          A25A-FXS C1`,
      Matrix: `
        2003-2008 2T1KR3 Hatchback FWD: Base, XR = 1ZZ-FE M5/A4; XRS = 2ZZ-GE M6
        2009-2013 2T1KU4 Hatchback FWD: Base, L = 2ZR-FE M5/A4; S = 2AZ-FE M5/A5`,
      Prius: `
        2001-2003 JT2BK1 Sedan FWD: Base = 1NZ-FXE C1
        2004-2009 JTDKB2 Hatchback FWD: Base, Touring, Two, Three, Four = 1NZ-FXE C1
        2010-2015 JTDKN3 Hatchback FWD: One, Two, Three, Four, Five = 2ZR-FXE C1
        2016-2022 JTDKBR Hatchback FWD: L Eco, LE, XLE, Limited, Two, Three = 2ZR-FXE C1
        2023- JTDACA Hatchback FWD/AWD: LE, XLE, Limited = M20A-FXS C1`,
      RAV4: `
        1997-2000 JT3HP1 SUV FWD/4WD: Base, L = 3S-FE M5/A4
        2001-2005 JTEHH2 SUV FWD/4WD: Base, L, S = 1AZ-FE/2AZ-FE M5/A4
        2006-2012 JTMZD3 SUV FWD/4WD: Base, Sport, Limited = 2AZ-FE/2AR-FE A4; Sport V6, Limited V6 = 2GR-FE A5
        2013-2018 2T3WFR SUV FWD/AWD: LE, XLE, SE, Limited = 2AR-FE A6; Hybrid XLE, Hybrid Limited = 2AR-FXE C1 AWD
        2019-2025 2T3P1R SUV FWD/AWD: LE, XLE, XLE Premium, Adventure, Limited = A25A-FKS A8; Hybrid LE, Hybrid XLE,
          Hybrid XSE, Hybrid Limited = A25A-FXS C1 AWD`,
      Sequoia: `
        2001-2007 5TDZT3 SUV RWD/4WD: SR5, Limited = 2UZ-FE A4/A5
        2008-2022 5TDBY5 SUV RWD/4WD: SR5, Limited, Platinum = 1UR-FE/3UR-FE A6
        2023- 7SVAAA SUV RWD/4WD: SR5, Limited, Platinum, TRD Pro = V35A-HV A10`,
      Sienna: `
        1998-2003 4T3ZF1 Minivan FWD: CE, LE, XLE = 1MZ-FE A4
        2004-2010 5TDZA2 Minivan FWD/AWD: CE, LE, XLE, XLE Limited = 3MZ-FE/2GR-FE A5
        2011-2020 5TDYK3 Minivan FWD: Base, L, LE, SE, XLE, Limited = 2GR-FE/2GR-FKS A6/A8;
          LE AWD, XLE AWD = 2GR-FE A6 AWD
        2021- 5TDKRK Minivan FWD/AWD: LE, XLE, XSE, Limited, Platinum = A25A-FXS C1`,
      Tacoma: `
        1997-2004 5TEWN7 Regular/Double RWD/4WD: Base = 2RZ-FE/3RZ-FE M5/A4;
          PreRunner, SR5, Limited = 3RZ-FE/5VZ-FE M5/A4
        2005-2015 5TENX2 Regular RWD/4WD: Base = 2TR-FE M5/A4
        2005-2015 3TMLU4 Double RWD/4WD: PreRunner, SR5, TRD Sport, TRD Off-Road = 1GR-FE M6/A5
        2016-2023 3TMCZ5 Double RWD/4WD: SR = 2TR-FE A6; SR5, TRD Sport, TRD Off-Road, Limited = 2GR-FKS M6/A6
        2024- 3TYLB5 Double RWD/4WD: SR, SR5, TRD Sport, TRD Off-Road, Limited = T24A-FTS M6/A8`,
      Tundra: `
        2000-2006 5TBBT4 Regular/Double RWD/4WD: Base, SR5, Limited = 5VZ-FE/2UZ-FE M5/A4
        2007-2021 5TFDW5 Double RWD/4WD: SR, SR5 = 1UR-FE/3UR-FE A6; Limited, Platinum, 1794 Edition = 3UR-FE A6
        2022- 5TFLA5 Double RWD/4WD: SR, SR5, Limited, Platinum, 1794 Edition = V35A-FTS A10`,
      Venza: `
        2009-2015 4T3ZA3 Wagon FWD/AWD: LE, XLE = 1AR-FE A6; LE V6, XLE V6, Limited = 2GR-FE A6
        2021-2024 JTEAAA SUV AWD: LE, XLE, Limited = A25A-FXS C1`,
      Yaris: `
        2007-2011 JTDBT9 Sedan/Hatch-2 FWD: Base, S = 1NZ-FE M5/A4
        2012-2018 VNKKTU Hatchback FWD: L, LE, SE = 1NZ-FE M5/A4`,
    },
  },
};
