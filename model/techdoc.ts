/** Where documents come from: MOTOR the data provider, HN Haynes, CL Chilton, CD car diagnostics, CMD CarMD. */
export const techDocSources = ['MOTOR', 'HN', 'CL', 'CD', 'CMD', 'OTHER'] as const;
export type TechDocSource = (typeof techDocSources)[number];
export type TechDocType = 'REPAIR_MANUAL' | 'BULLETIN' | 'OBD' | 'COMPONENT_LOCATION' | 'DIAGRAM';

export interface TechDocSearchRequest {
  modelYear: number | string | null;
  modelMake: string;
  modelName: string;
  modelTrim: string;
  keyword: string | null;
  /** None for all. */
  source: string[];
  type: TechDocType[];
  engine?: string;
  engineCode?: string;
  submodel?: string;
  transmissionType?: string;
  driveType?: string;
  returnFullContent?: boolean;
}

export interface TechDocAnswer {
  numFound: number;
  result?: TechDocResult[];
}

/** A found document. Each source fills what it has. */
export interface TechDocResult {
  /** What opens it: for a trouble code the code itself. */
  id?: string;
  /** In small letters: bulletin, obd, component_location; all others are treated alike. */
  type?: string;
  source?: TechDocSource;
  title?: string;
  /** May hold markup. */
  snippet?: string;
  /** Its place in the source's tree, from the top. */
  category?: string[];
  previewPath?: string;
  /** The parts of a long document. */
  previewPathArray?: string[];
  previewFormat?: string;
  sourceLink?: string;
  /** Opened by the browser extension, which finds its way by `sourceExtensionData`: "key: value" texts. */
  sourceExtensionName?: 'CHILTON' | 'HAYNES';
  sourceExtensionData?: string[];
  /** The document is another car's. */
  substitutionData?: { modelMake?: string; modelName?: string; modelYear?: number | string; modelTrim?: string };
  dtc?: TroubleCodeRecord;
}

export interface TroubleCodeRecord {
  code: string;
  definition: string;
  description: string;
  symptom?: string[];
  cause?: string[];
  repair?: string[];
}

/** The provider's instructions for a trouble code, as Base64 of PNG pictures. */
export interface CodeRepairInformation {
  documents?: { body: string }[];
}

export interface WiringDiagram {
  applicationId: number;
  category: { name: string; subcategory: string[] }[];
  qualifier?: string;
  /** Of a diagram in several pictures. */
  part?: number | string;
  subModel: string;
  engine: string;
}

export interface ComponentLocation {
  displayName: string;
  documents?: { id: string; caption: string }[];
}

/** A panel of torques and clearances. */
export interface SpecificationCategory {
  id: number | string;
  name: string;
}

export interface SpecificationLine {
  nameParts: string[];
  value?: number | string;
  minValue?: number | string;
  maxValue?: number | string;
  unitOfMeasure?: string;
  parameters?: string[];
  /** A picture in place of a value. */
  documentId?: string;
  subModel?: string;
  engine?: string;
}

/** A repair manual of the library. */
export interface ServiceManual {
  displayName: string;
  procedures: ServiceProcedure[];
}

export interface ServiceProcedure {
  /** Pictures: `id` fetches one, `code` is what steps name. */
  documents: { id: string; code: string; caption: string }[];
  data: {
    intro: string;
    steps: {
      number: number;
      text: string;
      /** The codes of its figures, by the number under each. */
      documentLinkCodes: Record<string, string>;
    }[];
    outro: string;
  };
}
