export {ChunkUploader} from './ChunkUploader';
export {FileUploader} from './FileUploader';
export {ResumableComponentUploader} from './ResumableComponentUploader';
export {UploadManager} from './UploadManager';
