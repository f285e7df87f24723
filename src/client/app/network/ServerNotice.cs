using Engine;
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
    /// <summary><see cref="ServerNotice"/> tells what the server says as soon as nothing else is read.</summary>
    public bool ShowIfNeededAppStartStatusPopup(Action? onFinished)
    {
        onFinished?.Invoke();
        return false;
    }
}

/// <summary>
/// Does once what the server has said at the start, or tells the player that it says nothing. The first page waits for the answer, and no battle is disturbed.
/// </summary>
internal sealed class ServerNotice
{
    private const string AnswerMeasurement = "Globals.WaitForAppStart", ConfigMeasurement = "Globals.AppStart.ConfigReady";

    /// <summary>In seconds. Content that comes later is taken up while the game goes on.</summary>
    private const float LongestWait = 10;

    private readonly MenuSystems _menus;
    private readonly string _server;
    private readonly GameServices _services;
    private AppStartResponse? _toTell;
    private bool _isDownloading, _isManifestReady, _isConfigReady;
    private float _waitsUntil = float.PositiveInfinity;

    /// <summary>The game can begin: what the server has named is there, or it gives no answer. Whoever may not play is led away first.</summary>
    public bool IsStartOver => (_isManifestReady && _isConfigReady || Clock.RealNow > _waitsUntil) && _services.Content?.IsReading != true && !(_toTell is { } response && IsClosing(response.Status))
        // Nobody knows yet who plays, so the server is not asked.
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
            // It may have come back during the loading screen or a long battle.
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

    /// <summary>The way there waits for the end of a battle by itself, and whoever goes from battle to battle would never be told otherwise.</summary>
    private static bool IsClosing(AppStartResponseStatus status) =>
        status is AppStartResponseStatus.ForceUpdate or AppStartResponseStatus.ForceUpdateOtherDevice or AppStartResponseStatus.UserBanned;

    /// <summary>Where the server wants it the player waits for newer content, and goes on with it.</summary>
    private void ShowDownload()
    {
        if (_isDownloading || _services.Content?.Packages is not { IsForced: true, TotalSize: > 0 } packages || Loader.IsLoading() || RunningBattle.IsActive || _menus.IsPopupOpen) return;
        _isDownloading = true;
        DownloadView.Show(_menus, packages, Globals.Get()?.gameConfigData?.gameConfigDto?.tips ?? [], () =>
        {
            _isDownloading = false;
            // Whoever is new had to wait for this before the first battles.
            _menus.HideAllMenus();
            Loader.LoadMeta(isPostDownload: true);
        });
    }
}
