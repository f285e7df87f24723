/*
 * Fetches a JSON text from an address and shows in colours whether it arrived and whether it
 * parses into the chosen kind of object. DownloadAndParse checks the address and picks the parser,
 * Download starts the request and handles the answer, and Receive drives the sender frame by frame
 * until it is idle. The outcome is kept in _received and _read, which the text row reads; the
 * parsed object itself is dropped.
 */
using System.Collections;
using Engine;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json;

namespace KalnClient;

/// <summary>The kind of a document that the game has to be able to read.</summary>
public enum ParseMode { GameConfig = 0, UserProgressionData = 1 }

/// <summary>Downloads shared rules or a shared saved game, and tests whether this build can read them. The game does not use them.</summary>
public sealed class JsonParsingPanel : DebugPanel
{
    private const string Working = "808080", Unchanged = "00FFFF", Good = "00FF00", Bad = "FF0000";

    /// <summary>
    /// A copy, so addresses typed here leave the build settings as they were.
    /// </summary>
    private readonly Dictionary<ParseMode, string> _addresses = new(BuildSettings.Current.sharedDocuments);
    private ParseMode _mode;
    /// <summary>
    /// The text of the last successful download; null makes the next one parse even if its text is
    /// the same.
    /// </summary>
    private string? _oldBody;
    private bool _isRequesting, _wasLastSuccess;
    private string _received = "", _read = "";

    internal WebSender Sender { get; } = new();

    public override string Name => "Shared documents";
    public override int Order => 46;

    public override IEnumerable<DebugElement> Elements =>
    [
        // The text is parsed again after a change of its kind.
        new DebugChoice("What it is", ["Rules of the game", "A saved game"], () => (int)_mode, mode => (_mode, _oldBody) = ((ParseMode)mode, null)),
        new DebugInput("The address that downloads it", () => _addresses.GetValueOrDefault(_mode, ""), address => _addresses[_mode] = address.Trim()),
        new DebugButton("Download and parse", DownloadAndParse),
        new DebugText(() => _received == "" ? "" : $"{Mark("Download", _received)}   {Mark("Content", _read)}"),
    ];

    internal void DownloadAndParse()
    {
        // The rules count as read only if the wrapper holds a clientGameConfig, because by default
        // Json.NET leaves a member that the text lacks at null and raises no error.
        if (!_addresses.TryGetValue(_mode, out var address) || !Uri.TryCreate(address, UriKind.Absolute, out _)) Menus.messagePopup.Get()!.Show("That is no address");
        else if (_mode == ParseMode.GameConfig) Download(address, static json => Deserialize<GameConfigWrapperDto>(json, "game config")?.clientGameConfig != null);
        else Download(address, static json => Deserialize<UserProgressionData>(json, "user progression data") != null);
    }

    private void Download(string address, Func<string, bool> parse)
    {
        if (_isRequesting)
        {
            QMLogger.LogDebug("Already requesting");
            return;
        }
        (_isRequesting, _received, _read) = (true, Working, Working);
        Sender.GetRawResponse(address, (json, error) =>
        {
            _isRequesting = false;
            if (error != null)
            {
                QMLogger.LogError(error.message ?? "");
                (_oldBody, _received, _read) = (null, Bad, Bad);
                return;
            }
            // The same text is not parsed twice: the download is marked as unchanged, and the
            // content keeps the verdict in _wasLastSuccess.
            if (json == _oldBody)
            {
                QMLogger.LogDebug("No change");
                _received = Unchanged;
            }
            else (_oldBody, _received, _wasLastSuccess) = (json, Good, parse(json!));
            _read = _wasLastSuccess ? Good : Bad;
        }, requestLogLevel: RequestLogLevel.Full, responseLogLevel: ResponseLogLevel.Full);
        Globals.Get()!.Run(Receive());
    }

    /// <summary>Waits for the download, also while the menu is closed.</summary>
    private IEnumerator Receive()
    {
        while (Sender.IsBusy)
        {
            yield return null;
            Sender.Update();
        }
    }

    /// <returns>Null if the text can't be read; the log tells why.</returns>
    internal static T? Deserialize<T>(string json, string logHint) where T : class
    {
        QMLogger.LogDebug($"Loading {logHint} json");
        try
        {
            // An empty text or the JSON word null gives null without an exception, which the
            // callers count as unreadable. Exceptions that IsUnreadable does not accept go on to
            // the caller.
            return JsonConvert.DeserializeObject<T>(json);
        }
        catch (Exception e) when (ServerJson.IsUnreadable(e))
        {
            QMLogger.LogError($"Failed to deserialize{logHint} json: {e.Message}");
            return null;
        }
    }

    private static string Mark(string text, string color) => $"<color=#{color}>{text}</color>";
}
