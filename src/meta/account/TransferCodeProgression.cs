/*
 * Fetches the account's transfer code once and keeps it in the player's saved data, from where it
 * is read and formatted. A request goes to the server only when no code is stored, and a flag
 * keeps two from running at the same time. When the answer brings no code, the scheduler starts
 * the request again later with the same callback, which therefore hears nothing until a try
 * succeeds or is refused.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>The code that moves the account to another device. Anybody who knows it can take the account.</summary>
public interface ITransferCodeProgression
{
    string? GetTransferCode();

    /// <summary>In groups of three, two and the rest.</summary>
    string GetFormattedTransferCode();

    /// <summary>Asks the server for the code, unless it is known, and repeats the request until it comes.</summary>
    void RequestTransferCode(EventCallback? callback);
    void Cheat_ResetTransferCode(EventCallback? callback);
    void Cheat_SetTransferCode(string? code, EventCallback? callback);
}

public class TransferCodeProgression(UserProgressionData userProgressionData, IPlayerEventService playerEventService, ITimeScheduler? timeScheduler)
    : ITransferCodeProgression
{
    private const int MillisecondsToNextTry = 30_000, ShortestFormatted = 8;

    private bool _requestingTransferCode;

    public string? GetTransferCode() => userProgressionData.transferCode;

    public string GetFormattedTransferCode()
    {
        string code = GetTransferCode() ?? "";
        // Shorter codes stay whole, which also keeps the ranges within the text. "ABCDEFGH"
        // becomes "ABC-DE-FGH".
        return code.Length < ShortestFormatted ? code : $"{code[..3]}-{code[3..5]}-{code[5..]}";
    }

    public void RequestTransferCode(EventCallback? callback)
    {
        if (string.IsNullOrEmpty(GetTransferCode())) DoRequestTransferCode(callback);
        else callback?.Invoke(null);
    }

    public void Cheat_ResetTransferCode(EventCallback? callback) => Cheat_SetTransferCode(null, callback);

    public void Cheat_SetTransferCode(string? code, EventCallback? callback) => playerEventService.Cheat_SetTransferCode(code!, error =>
    {
        // The stored code changes only after the server has accepted the new one, so both stay
        // equal when the call fails.
        if (error == null) userProgressionData.transferCode = code;
        callback?.Invoke(error);
    });

    public void Reset() => userProgressionData.transferCode = null;

    private void DoRequestTransferCode(EventCallback? callback)
    {
        if (_requestingTransferCode)
        {
            callback?.Invoke(new() { errorCode = "Failed", message = "Request in progress" });
            return;
        }
        _requestingTransferCode = true;
        playerEventService.GetTransferCode((answer, error) =>
        {
            // Cleared before anything else, because the callback or the next try may ask again,
            // and would be refused while it is set.
            _requestingTransferCode = false;
            if (error == null && answer != null) userProgressionData.transferCode = answer.code;
            // Judges by the stored code, not by the error, so an answer with an empty code also
            // leads to another try. Without a scheduler the callback gets the error at once.
            if (!string.IsNullOrEmpty(GetTransferCode())) callback?.Invoke(null);
            else if (timeScheduler != null)
            {
                timeScheduler.ScheduleCallbackRelative(new Time<Milliseconds>(MillisecondsToNextTry), () => DoRequestTransferCode(callback));
            }
            else callback?.Invoke(error);
        });
    }
}
