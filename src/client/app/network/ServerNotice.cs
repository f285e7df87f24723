using KalnMeta;

namespace KalnClient;

public static class AppStartResponseDtoExtensions
{
    /// <summary>What the server wants of this version and this player.</summary>
    public static AppStartResponse GetUpdateClientStatus(this AppStartResponseDto? dto, Error? error) => (error is null ? dto?.status?.ToLowerInvariant() : null) switch
    {
        _ when error is not null || dto is null => AppStartResponse.ForError(),
        "ok" => AppStartResponse.ForOk(),
        "recommend_client_update" => AppStartResponse.ForRecommendedUpdate(),
        "force_client_update" => AppStartResponse.ForForceUpdate(dto.customMessage),
        "force_client_update_other_device" => AppStartResponse.ForForceUpdateOtherDevice(dto.customMessage),
        "user_banned" => AppStartResponse.ForUserBanned(),
        _ => AppStartResponse.ForCustomMessage(dto.customMessage),
    };
}

public sealed partial class ViewCommandExecutor
{
    /// <summary>Nobody waits for the server here; <see cref="ServerNotice"/> tells what it says when it is known.</summary>
    public bool ShowIfNeededAppStartStatusPopup(Action? onFinished)
    {
        onFinished?.Invoke();
        return false;
    }
}

/// <summary>
/// Does once what the server has said at the start, or tells the player that it says nothing. The game goes on meanwhile, and no battle is disturbed.
/// </summary>
internal sealed class ServerNotice
{
    private readonly MenuSystems _menus;
    private readonly string _server;
    private AppStartResponse? _toTell;

    public ServerNotice(MenuSystems menus, GameServices services)
    {
        (_menus, _server) = (menus, services.Environment.Host);
        services.clientApi.onAppStartCompleted += (answer, error) =>
        {
            _toTell = answer.GetUpdateClientStatus(error);
            if (answer?.latestGlobalGameConfigVersion is { Length: > 0 } version) services.Content?.Updates.SetLatestGlobalGameConfig(version);
        };
    }

    public void Update()
    {
        if (_toTell is not { } response || Loader.IsLoading() || KalnMainView.IsBattleActive) return;
        var text = response.Status switch
        {
            AppStartResponseStatus.Error => HudTexts.Format("UI/Server_NoAnswer", _server),
            AppStartResponseStatus.RecommendedUpdate => HudTexts.Get("UI/UpdateClientPopup_Recommended_DescriptionText"),
            AppStartResponseStatus.CustomMessage => response.CustomMesssage,
            _ => null,
        };
        if (!string.IsNullOrEmpty(text) && _menus.IsPopupOpen) return;
        _toTell = null;
        Globals.Get()?.suspensionDetector?.SetSuspendedFromAppStartCall(response.Status == AppStartResponseStatus.UserBanned);
        switch (response.Status)
        {
            case AppStartResponseStatus.ForceUpdate: Loader.LoadForceClientUpdate(ForceUpdateReason.Global, response.CustomMesssage); return;
            case AppStartResponseStatus.ForceUpdateOtherDevice: Loader.LoadForceClientUpdate(ForceUpdateReason.OtherDevice, response.CustomMesssage); return;
            case AppStartResponseStatus.UserBanned: return;
        }
        if (!string.IsNullOrEmpty(text)) _menus.messagePopup.Get()!.Show(text);
    }
}
