using System.Text;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <param name="Notification">What the player has seen of it; none for one that only the game is told.</param>
/// <param name="Link">What a tap on it opens.</param>
public sealed record PushMessage(
    string? Id, string? From, PushNotification? Notification = null, string? Link = null, IReadOnlyList<KeyValuePair<string, string>>? Data = null);

/// <param name="ChannelId">The kind of notifications that the player can switch off together, on systems that have such.</param>
public sealed record PushNotification(string? Title, string? Body, string? ChannelId = null);

/// <summary>An outside service by which the game's makers reach the device while nobody plays. It may tell on any thread.</summary>
public interface IPushMessages
{
    void Start(Action<string?> onToken, Action<PushMessage> onMessage);

    /// <summary>The token comes as any other does.</summary>
    void RequestToken();
}

/// <summary>Knows the address of this device for messages, for the server, and tells which messages have come.</summary>
/// <param name="storage">Whoever has the address can write to the device, so it lies with the secrets.</param>
public sealed class FirebaseMessagingManager(IPushMessages service, ISecureStore storage, ITracking tracking)
{
    private const string Entry = "FirebaseMessagingSettings.json";

    private readonly MainThreadDispatcher _happened = new();
    private bool _isRequesting;

    /// <summary>What the server is told from.</summary>
    public PushMessagingTokenData Data { get; } = Load(storage);

    public void Init()
    {
        service.Start(token => _happened.Dispatch(() => TakeToken(token)), message => _happened.Dispatch(() => Take(message)));
        KeepTokenFresh();
    }

    public void KeepTokenFresh()
    {
        if (_isRequesting) return;
        _isRequesting = Data.ShouldRefreshToken();
        QMLogger.LogDebug($"[FirebaseMessaging] ShouldRefreshToken: {_isRequesting}");
        if (!_isRequesting) return;
        try
        {
            service.RequestToken();
        }
        catch (Exception e)
        {
            // The next start asks again. Nobody can play less for want of messages.
            _isRequesting = false;
            QMLogger.LogError($"[FirebaseMessaging] Caught exception in GetTokenAsync: {e}");
        }
    }

    /// <summary>Once a frame.</summary>
    public void Update() => _happened.Update();

    /// <summary>Messages for one account are not meant for another.</summary>
    public void OnAccountSwitch() => Data.Clear();

    private static PushMessagingTokenData Load(ISecureStore storage)
    {
        PushMessagingTokenData? data = null;
        try
        {
            if (storage.Get(Entry) is { } text) data = Json.DeserializeObject<PushMessagingTokenData>(text, Entry);
        }
        catch (Exception e) when (ServerJson.IsUnreadable(e))
        {
            QMLogger.LogWarning("The address for messages was damaged");
        }
        data ??= new();
        data.Init(it => storage.Set(Entry, Json.SerializeIgnoreDefaults(it)), TimeManager.CurrentClientTimeUtcNoTimeTravel);
        return data;
    }

    private void TakeToken(string? token)
    {
        _isRequesting = false;
        if (string.IsNullOrEmpty(token))
        {
            QMLogger.LogDebug("[FirebaseMessaging] Received NULL Push Notification Registration Token");
            return;
        }
        LogToken("Received a token; before");
        Data.SetToken(token);
        LogToken("After");
    }

    /// <summary>Whoever knows the token itself can write to the device.</summary>
    private void LogToken(string when) =>
        QMLogger.LogDebug($"[FirebaseMessaging] {when}: set on {Data.setOn:u}, changed on {Data.changedOn:u}, synced on {Data.syncedOn:u}, should sync: {Data.ShouldSync()}");

    private static void LogMessage(PushMessage message)
    {
        StringBuilder text = new($"[FirebaseMessaging] Received a new message from: {message.From}");
        if (message.Notification is var (title, body, channel))
        {
            text.Append($"\ntitle: {title}\nbody: {body}");
            if (channel is not null) text.Append($"\nandroid channel_id: {channel}");
        }
        if (!string.IsNullOrEmpty(message.From)) text.Append($"\nfrom: {message.From}");
        if (message.Link is not null) text.Append($"\nlink: {message.Link}");
        if (message.Data is { Count: > 0 } data)
        {
            text.Append("\ndata:");
            foreach (var (key, value) in data) text.Append($"\n  {key}: {value}");
        }
        QMLogger.LogDebug($"{text}");
    }

    private void Take(PushMessage message)
    {
        LogMessage(message);
        tracking.PushNotificationReceived(message.Id);
    }
}
