using System.Text;
using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>The token under which the device gets push messages. It changes now and then.</summary>
public class PushMessagingTokenData
{
    private static readonly TimeSpan _syncWindow = TimeSpan.FromDays(30), _freshWindow = TimeSpan.FromDays(45);

    [JsonProperty("token")] private string? _token;
    public DateTime setOn;
    public DateTime changedOn;
    /// <summary>When the server was last told the token; DateTime.MinValue if never.</summary>
    public DateTime syncedOn;

    private Action<PushMessagingTokenData>? _save;
    private Func<DateTime> _getNow = TimeManager.CurrentClientTimeUtcNoTimeTravel;

    public void Init(Action<PushMessagingTokenData> save, Func<DateTime> getNow) => (_save, _getNow) = (save, getNow);

    public string? GetToken() => _token;
    public DateTime GetNow() => _getNow();
    public bool IsTokenFresh() => GetNow() < setOn + _freshWindow;
    public void Save() => _save?.Invoke(this);

    /// <returns>Whether the token has changed.</returns>
    public bool SetToken(string? token)
    {
        setOn = GetNow();
        bool hasChanged = token != _token;
        if (hasChanged) (_token, changedOn, syncedOn) = (token, setOn, default);
        Save();
        return hasChanged;
    }

    public void ClearToken()
    {
        _token = null;
        Save();
    }

    public bool ShouldRefreshToken() => IsOutside(setOn);

    /// <summary>Whether the server has to be told the token. One that is too old is dropped.</summary>
    public bool ShouldSync()
    {
        if (_token == null) return false;
        if (IsTokenFresh()) return IsOutside(syncedOn);
        ClearToken();
        return false;
    }

    public void SetSynced()
    {
        syncedOn = GetNow();
        Save();
    }

    public void Clear()
    {
        (_token, setOn, changedOn, syncedOn) = (null, default, default, default);
        Save();
    }

    public string GetDebugString()
    {
        StringBuilder text = new($"token: {_token}");
        foreach (string line in new[] { $"setOn: {setOn}", $"changedOn: {changedOn}", $"syncedOn: {syncedOn}", $"ShouldSync: {ShouldSync()}" })
        {
            text.AppendLine().Append('\t', 9).Append(line);
        }
        return text.ToString();
    }

    /// <summary>Whether a time is too long ago, or in the future because the clock was set back.</summary>
    private bool IsOutside(DateTime time) => GetNow() < time || GetNow() - time > _syncWindow;
}

/// <summary>Tells the server the device's token for push messages.</summary>
public class PushNotificationProgression(
    PushMessagingTokenData? pushMessagingTokenData, IGameEventService gameEventService, ITracking tracking, IFeatureUnlocker featureUnlocker)
{
    private readonly RetryDelay _retryDelay = new();
    private bool _syncing;

    /// <summary>Once a frame.</summary>
    public void Update()
    {
        if (featureUnlocker.IsPushNotificationTokenCollectionEnabled()) TryUpdatePushToken();
    }

    public void TryUpdatePushToken()
    {
        if (_syncing || pushMessagingTokenData is not { } data || !_retryDelay.IsOver(data.GetNow()) || !data.ShouldSync()) return;
        _syncing = true;
        string token = data.GetToken()!;
        gameEventService.UpdatePushToken(token, error =>
        {
            _syncing = false;
            _retryDelay.OnAnswer(error != null, data.GetNow());
            if (error != null) return;
            // The token may have changed while the request was under way.
            if (token == data.GetToken()) data.SetSynced();
            // Only a hash is tracked: with the token itself anybody could send messages to the device.
            tracking.PushNotificationTokenSynced(Md5.CreateMd5(token));
        });
    }
}
