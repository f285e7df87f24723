using System.Text;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <param name="Notification">The visible part; null for a message that is only for the game.</param>
/// <param name="Link">The address that opens when it is tapped.</param>
public sealed record PushMessage(
    string? Id, string? From, PushNotification? Notification = null, string? Link = null, IReadOnlyList<KeyValuePair<string, string>>? Data = null);

/// <param name="ChannelId">The kind of notification. On some systems the player can switch each kind off.</param>
public sealed record PushNotification(string? Title, string? Body, string? ChannelId = null);

/// <summary>An outside service by which the publisher sends messages to devices while the game is closed. It may call back on any thread.</summary>
public interface IPushMessages
{
    void Start(Action<string?> onToken, Action<PushMessage> onMessage);

    /// <summary>Requests the token, which arrives like any other one.</summary>
    void RequestToken();
}

/// <summary>Stores the device's address for messages, and reports the messages that have arrived.</summary>
/// <param name="storage">The storage for secrets. The address belongs there, because anybody who knows it can send messages to the device.</param>
public sealed class FirebaseMessagingManager(IPushMessages service, ISecureStore storage, ITracking tracking)
{
    private const string Entry = "FirebaseMessagingSettings.json";

    private readonly MainThreadDispatcher _happened = new();
    private bool _isRequesting;

    /// <summary>The data for the server.</summary>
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
            // The next start tries again, since the game works without messages.
            _isRequesting = false;
            QMLogger.LogError($"[FirebaseMessaging] Caught exception in GetTokenAsync: {e}");
        }
    }

    /// <summary>Has to be called once a frame.</summary>
    public void Update() => _happened.Update();

    /// <summary>Deletes the address, because messages for one account must not reach another.</summary>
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

    /// <summary>Logs only a part of the token, because anybody who knows it can send messages to the device.</summary>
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
