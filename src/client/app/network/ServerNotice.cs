using Engine;
using KalnMeta;

namespace KalnClient;

public static class AppStartResponseDtoExtensions
{
    /// <summary>Returns the server's decision about this version and this player.</summary>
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
    /// <summary>Does nothing here, because <see cref="ServerNotice"/> shows the message as soon as the player isn't reading anything else.</summary>
    public bool ShowIfNeededAppStartStatusPopup(Action? onFinished)
    {
        onFinished?.Invoke();
        return false;
    }
}

/// <summary>Carries out the server's decision at the start, or tells the player that there is no answer. The first page waits for it, but no battle is interrupted.</summary>
internal sealed class ServerNotice
{
    private const string AnswerMeasurement = "Globals.WaitForAppStart", ConfigMeasurement = "Globals.AppStart.ConfigReady";

    /// <summary>The longest time in seconds. Content that comes later is used while the game is running.</summary>
    private const float LongestWait = 10;

    private readonly MenuSystems _menus;
    private readonly string _server;
    private readonly GameServices _services;
    private AppStartResponse? _toTell;
    private bool _isDownloading, _isManifestReady, _isConfigReady;
    private float _waitsUntil = float.PositiveInfinity;

    /// <summary>Whether the game can begin: the content that the server has named is ready, or there is no answer. A player who isn't accepted is led away first.</summary>
    public bool IsStartOver => (_isManifestReady && _isConfigReady || Clock.RealNow > _waitsUntil) && _services.Content?.IsReading != true && !(_toTell is { } response && IsClosing(response.Status))
        // The account is still unknown, so the server isn't asked.
        || _services.clientSaveData.IsHeld;

    public ServerNotice(MenuSystems menus, GameServices services)
    {
        (_menus, _server, _services) = (menus, services.Environment.Host, services);
        LoadingTimeLogger.BeginLoad(AnswerMeasurement);
        services.clientApi.onAppStartCompleted += (answer, error) =>
        {
            LoadingTimeLogger.EndLoadAndSendToTracking(AnswerMeasurement, LocalPlayer.Tracking);
            LoadingTimeLogger.BeginLoad(ConfigMeasurement);
            _toTell = answer.GetUpdateClientStatus(error);
            _waitsUntil = Clock.RealNow + LongestWait;
            if (services.Content is { } packed) packed.Packages.Apply(answer?.assetManifestUpgrade, isStart: true, () => _isManifestReady = true);
            else _isManifestReady = true;
            if (answer?.latestGlobalGameConfigVersion is { Length: > 0 } version && services.Content is { } content) content.Updates.SetLatestGlobalGameConfig(version, EndConfig);
            else EndConfig();
        };

        void EndConfig()
        {
            _isConfigReady = true;
            LoadingTimeLogger.EndLoadAndSendToTracking(ConfigMeasurement, LocalPlayer.Tracking);
        }
    }

    public void Update()
    {
        ShowDownload();
        if (!_isDownloading && !Loader.IsLoading() && !RunningBattle.IsActive && !_menus.IsPopupOpen && _services.Content?.Packages.TakeFailure() == true)
            _menus.viewCommandExecutor.ShowSimpleMessagePopup("UI/DownloadScreen_Failed");
        if (_toTell is not { } response || !IsClosing(response.Status) && (Loader.IsLoading() || RunningBattle.IsBattleActive)) return;
        var text = response.Status switch
        {
            // The connection may have returned during the loading screen or a long battle.
            AppStartResponseStatus.Error when !_services.connectionService.IsOnline() => HudTexts.Format("UI/Server_NoAnswer", _server),
            AppStartResponseStatus.CustomMessage => response.CustomMesssage,
            _ => null,
        };
        var isUpdate = response.Status == AppStartResponseStatus.RecommendedUpdate;
        if ((isUpdate || !string.IsNullOrEmpty(text)) && _menus.IsPopupOpen) return;
        _toTell = null;
        Globals.Get()?.suspensionDetector?.SetSuspendedFromAppStartCall(response.Status == AppStartResponseStatus.UserBanned);
        switch (response.Status)
        {
            case AppStartResponseStatus.ForceUpdate: Loader.LoadForceClientUpdate(ForceUpdateReason.Global, response.CustomMesssage); return;
            case AppStartResponseStatus.ForceUpdateOtherDevice: Loader.LoadForceClientUpdate(ForceUpdateReason.OtherDevice, response.CustomMesssage); return;
            case AppStartResponseStatus.UserBanned: return;
        }
        if (isUpdate) _menus.updateClientPopup.Get()!.Show();
        else if (!string.IsNullOrEmpty(text)) _menus.messagePopup.Get()!.Show(text);
    }

    /// <summary>Whether the message leads out of the game. It is shown even between battles, because a player who starts one after the other would never see it otherwise.</summary>
    private static bool IsClosing(AppStartResponseStatus status) =>
        status is AppStartResponseStatus.ForceUpdate or AppStartResponseStatus.ForceUpdateOtherDevice or AppStartResponseStatus.UserBanned;

    /// <summary>Waits for newer content if the server demands that, and then continues with it.</summary>
    private void ShowDownload()
    {
        if (_isDownloading || _services.Content?.Packages is not { IsForced: true, TotalSize: > 0 } packages || Loader.IsLoading() || RunningBattle.IsActive || _menus.IsPopupOpen) return;
        _isDownloading = true;
        DownloadView.Show(_menus, packages, Globals.Get()?.gameConfigData?.gameConfigDto?.tips ?? [], () =>
        {
            _isDownloading = false;
            // A new player had to wait for the download before his first battles.
            _menus.HideAllMenus();
            Loader.LoadMeta(isPostDownload: true);
        });
    }
}
