import { inject, Injectable } from '@angular/core';
import type { MediaAttachment, MediaRecordTable } from '#model/media';
import { Subject, type Subscription } from 'rxjs';
import { CaptureService, type RecordedFile } from '../device/capture.service';
import { PlatformService } from '../device/platform.service';
import { type Changes, HttpService } from '../http/http.service';
import type { WriteOptions } from '../http/request-id';
import { uploading } from '../http/uploading';

export type MediaKey = 'concern' | 'vehicle' | 'repair' | null | undefined;
export type MediaStatus = 'init' | 'transcoding';

/** The size that pictures and videos taken by the device are brought to. */
const WIDTH = 854;
const HEIGHT = 480;

/** Longest recordings, in seconds. */
const VIDEO = 10;
const SOUND = 30;

/** Larger videos are made smaller before they are sent. */
const SMALL_VIDEO = 6 * 1024 * 1024;

const FILE = { 'Content-Type': 'application/octet-stream' };

/** The server does the same request only once, whose answer may have been lost. */
const once = (requestId: string) => ({ 'x-request-id': requestId });

function oneDecimal(value: number): number {
  return Math.round(value * 10) / 10;
}

/** Pictures, videos, sounds and documents of records: capturing, sending, listing. */
@Injectable({ providedIn: 'root' })
export class MediaService {
  private readonly http = inject(HttpService);
  private readonly capture = inject(CaptureService);
  private readonly platform = inject(PlatformService);
  /** The messages of a repair all ask for the same list at once. */
  private readonly running = new Map<string, Promise<MediaAttachment[]>>();
  private readonly updateMedia = new Subject<void>();
  private readonly progressTranscode = new Subject<number>();
  private readonly statusUploading = new Subject<MediaStatus>();

  /**
   * Files of a concern or vehicle are asked for by their record, all others by the repair or vehicle above them. A finished
   * repair has those that it showed then.
   */
  getMediaAttachment(
    recordId: number,
    key: MediaKey,
    keyId: number,
    recordTable: MediaRecordTable,
    repairId?: number,
  ): Promise<MediaAttachment[]> {
    const params = key === 'concern' || key === 'vehicle' ? { keyId: recordId, key, repairId } : { keyId };
    const asked = JSON.stringify([recordTable, params]);
    let answer = this.running.get(asked);
    if (!answer) {
      answer = this.http.get<MediaAttachment[]>(`/mediaAttachment/table/${recordTable}`, { params });
      this.running.set(asked, answer);
      const forget = () => this.running.get(asked) === answer && this.running.delete(asked);
      answer.then(forget, forget);
    }
    return answer;
  }

  /** The file as Base64 text; answers the name that the server gave it. */
  uploadMedia(
    body: string,
    recordTable: MediaRecordTable,
    params: { keyId: string; format: string },
    { requestId, onProgress }: { requestId: string; onProgress: (sent: number) => void },
  ): Promise<string> {
    const headers = { ...FILE, ...once(requestId) };
    const transport = uploading(onProgress);
    return this.http.post(`/mediaAttachment/uploadMedia/${recordTable}`, body, { params, headers, transport });
  }

  /**
   * Puts a JPEG picture, as Base64 text, in the place of the stored one, and answers its address. Refused when that
   * isn't the one any more that it was drawn on.
   */
  async updateMediaRequest(
    id: string,
    body: string,
    keyId: string,
    {
      drawnOn,
      finishedId: repairId,
      onProgress,
    }: { drawnOn: string; finishedId?: number; onProgress: (sent: number) => void },
  ): Promise<string> {
    const params = { keyId, format: 'jpg', drawnOn, repairId };
    const transport = uploading(onProgress);
    const address = `/mediaAttachment/uploadMedia/${id}`;
    const saved = await this.http.put<MediaAttachment>(address, body, { params, headers: FILE, transport });
    return saved.fileLocation;
  }

  /** Gives an uploaded file to its record. */
  async postMediaToAttachment(item: Omit<MediaAttachment, 'id'>, requestId: string): Promise<void> {
    await this.http.post('/mediaAttachment/', item, { headers: once(requestId) });
    this.emitUpdateMedia();
  }

  saveMedia({ finishedId, ...item }: Changes<MediaAttachment>, write: WriteOptions): Promise<MediaAttachment> {
    return this.http.put('/mediaAttachment/', item, { ...write, params: { repairId: finishedId } });
  }

  deleteMedia({ id, finishedId }: MediaAttachment): Promise<unknown> {
    return this.http.delete(`/mediaAttachment/${id}`, { params: { repairId: finishedId } });
  }

  // What lists and dialogs hear of

  emitUpdateMedia(): void {
    this.running.clear();
    this.updateMedia.next();
  }

  subscribe(listener: () => void): Subscription {
    return this.updateMedia.subscribe(listener);
  }

  /** In percent. */
  subscribeProgress(listener: (percent: number) => void): Subscription {
    return this.progressTranscode.subscribe(listener);
  }

  subscribeStatus(listener: (status: MediaStatus) => void): Subscription {
    return this.statusUploading.subscribe(listener);
  }

  // On the device

  async getMedia(kind: 'video' | 'audio' | 'image'): Promise<Blob[]> {
    if (!this.platform.isDevice()) return [];
    if (kind === 'video') return [await this.captureVideo()];
    return [await (kind === 'audio' ? this.getAudio() : this.getImage())];
  }

  private async captureVideo(): Promise<Blob> {
    const isAndroid = this.platform.isAndroid();
    const limits = { duration: VIDEO, ...(isAndroid ? { limit: 1, quality: 0 } : {}) };
    const video = await this.capture.record('captureVideo', limits);
    this.statusUploading.next('init');
    if (isAndroid) {
      this.statusUploading.next('transcoding');
      if (isTooLarge(video)) return this.shrink(video);
    }
    return this.capture.read(video.fullPath, video.type);
  }

  /** A video that can't be made smaller is taken as it is. */
  private async shrink({ fullPath, type }: RecordedFile): Promise<Blob> {
    const tell = (progress: number) => this.progressTranscode.next(oneDecimal(progress * 100));
    try {
      return await this.capture.read(await this.capture.shrinkVideo(fullPath, WIDTH, HEIGHT, tell), 'video/mp4');
    } catch (error) {
      console.warn(error);
      return this.capture.read(fullPath, type);
    }
  }

  private async getAudio(): Promise<Blob> {
    const { fullPath, type } = await this.capture.record('captureAudio', { duration: SOUND });
    return this.capture.read(fullPath, type);
  }

  private getImage(): Promise<Blob> {
    return this.capture.takePicture(WIDTH, HEIGHT);
  }
}

function isTooLarge({ size, type }: RecordedFile): boolean {
  return oneDecimal(size / SMALL_VIDEO) > 1 || type.includes('video/3gpp');
}
