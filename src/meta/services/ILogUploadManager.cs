/*
 * Uploads client logs, the player's progression and replays; none of the calls returns a result to
 * its caller.
 */
namespace KalnMeta;

/// <summary>Sends logs to the game's developers.</summary>
public interface ILogUploadManager
{
    void UploadClientLogs(string uploadReason, string? eventId = null, List<string>? extraLogFilePaths = null);
    void UploadUserProgression();
    void UploadUserProgression(string userProgressionDataJson);
    void UploadReplay(string replayId, string replayData);
}
