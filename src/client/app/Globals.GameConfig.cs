using System.Collections;
using Art;
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Changes over to newer rules while the game runs.</summary>
public interface IGameConfigReload
{
    /// <summary>To be called where nothing is shown that the old rules have made: before a page opens or a battle begins.</summary>
    /// <param name="context">Where the player is, for the log.</param>
    void LoadGameConfigIfUpdated(string context);
}

// The rules by which the game goes
public sealed partial class Globals : IGameConfigReload
{
    private const string KeepsDynamicData = "game_config_reload_does_not_clear_dynamic_data", ReloadMeasurement = "Globals.AppStart.ConfigDownloadedAndLoaded";

    private LocalPlayer? _player;

    /// <summary>Neither the rules nor the settings have silenced the game's logger.</summary>
    internal bool IsLogging => !globalValues.skipLogsFromKalnLogger && settings.IsLogsEnabled();

    /// <summary>Whom the player meets where nobody else is.</summary>
    internal IReadOnlyList<MadeUpPlayerDto> MadeUpPlayers { get; private set; } = [];

    /// <summary>From now on the game goes by the content that this player has.</summary>
    internal void Follow(LocalPlayer player, GameContent content)
    {
        _player = player;
        player.DiskWriteFailed += OnDiskWriteError;
        TakeValues(content);
    }

    /// <summary>Whatever else keeps the game from being saved may pass by itself, and is only told.</summary>
    private void OnDiskWriteError()
    {
        if (_player?.IsDiskFull == true) Loader.LoadDiskFull();
    }

    /// <summary>The first page already shows what the server wants to count.</summary>
    internal IEnumerator WaitForAppStart()
    {
        while (!serverNotice.IsStartOver) yield return null;
        LoadGameConfigIfUpdated("AppStart");
    }

    public void LoadGameConfigIfUpdated(string context)
    {
        try
        {
            if (_player?.Services.Content is not { } content || content.TakeNewer() is not { } newer) return;
            try
            {
                ReloadGameConfig(newer, context);
            }
            // Whatever it is, the player goes on with what worked before.
            catch (Exception e) when (e is not OutOfMemoryException)
            {
                Log.Exception(e);
                if (content.GoBack() is not { } before) throw;
                ReloadGameConfig(before, context);
            }
        }
        catch (Exception e) when (e is AggregateException or IOException or UnauthorizedAccessException or InvalidDataException || ServerJson.IsUnreadable(e))
        {
            Log.Exception(e);
            LoadingTimeLogger.EndLoadAndSendToTracking(ReloadMeasurement, LocalPlayer.Tracking);
            Loader.LoadMaintenance();
        }
    }

    private void ReloadGameConfig(LoadedGameConfig loaded, string context)
    {
        LoadingTimeLogger.BeginLoad(ReloadMeasurement);
        var before = _player!.Services.GetGameConfigVersion();
        QMLogger.LogDebug($"ReloadGameConfig from: {before} {context}");
        QMLogger.LogDebug($"LoadGameConfig: {loaded.Picked.GameConfigVersion} {context}");
        // The server sends it anew, made by the same rules.
        if (loaded.IsFallback || FeaturePartsToggles.IsFeaturePartDisabled(KeepsDynamicData))
        {
            QMLogger.LogDebug($"LoadGameConfig - Clearing dynamic data: {context}");
            _player.ClearDynamicData();
        }
        TakeContent(loaded.Content);
        QMLogger.LogDebug($"Game config loaded: {loaded.Picked.GameConfigVersion}{(loaded.Picked.GameConfigVersion == before ? " (NO CHANGE)" : "")} from {context}");
        LoadingTimeLogger.EndLoadAndSendToTracking(ReloadMeasurement, LocalPlayer.Tracking);
    }

    /// <summary>All that the rules have made is worked out anew, or when somebody next asks for it.</summary>
    internal void TakeContent(GameContent content)
    {
        _player!.TakeContent(content);
        TakeValues(content);
        BattleScene.Know(this, content, _player.Progression);
        KalnApplication.TakeTutorials(this, content);
        if (content.Folder is { } folder && KalnLocalization.Languages.Follow(folder)) menuSystems.FollowLanguage();
    }

    private void TakeValues(GameContent content)
    {
        gameConfigData.Take(content.Config);
        Looks.Know(content.Config.units);
        globalConfigData.Take(content.Global);
        globalValues = content.Config.globalValues;
        MadeUpPlayers = content.Server.players;
        clientSessionHandler.UpdateNewGamingSessionThreshold(globalValues.newGamingSessionThreshold);
        MemoryGameConfigToggles.LoadValuesFromGameConfig(content.Config);
        FeaturePartsToggles.LoadValuesFromGameConfig(content.Config);
        // A fault that floods the log of every player can be quietened without a new version.
        KalnViewLogger.SetEnabled(IsLogging);
    }
}
