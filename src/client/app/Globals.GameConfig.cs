using System.Collections;
using Art;
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Switches to newer rules while the game is running.</summary>
public interface IGameConfigReload
{
    /// <summary>Switches to newer rules, if there are any. It has to be called before a page opens or a battle begins, when nothing is visible that depends on the old rules.</summary>
    /// <param name="context">The player's present place, for the log.</param>
    void LoadGameConfigIfUpdated(string context);
}

// The rules of the game
public sealed partial class Globals : IGameConfigReload
{
    private const string KeepsDynamicData = "game_config_reload_does_not_clear_dynamic_data", ReloadMeasurement = "Globals.AppStart.ConfigDownloadedAndLoaded";

    private LocalPlayer? _player;

    /// <summary>Whether the game's log is enabled in both the rules and the settings.</summary>
    internal bool IsLogging => !globalValues.skipLogsFromKalnLogger && settings.IsLogsEnabled();

    /// <summary>The made-up players that appear where there are no other people.</summary>
    internal IReadOnlyList<MadeUpPlayerDto> MadeUpPlayers { get; private set; } = [];

    /// <summary>Uses the player's content from now on.</summary>
    internal void Follow(LocalPlayer player, GameContent content)
    {
        _player = player;
        player.DiskWriteFailed += OnDiskWriteError;
        TakeValues(content);
    }

    /// <summary>Tells the player that the disk is full. Other problems with saving may end by themselves and are only reported.</summary>
    private void OnDiskWriteError()
    {
        if (_player?.IsDiskFull == true) Loader.LoadDiskFull();
    }

    /// <summary>Waits for the start, because the first page already shows data from the server.</summary>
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
            // After any error the player continues with the content that worked before.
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
        // The data that the server has calculated with the old rules is removed. The server sends it again, calculated with the new rules.
        if (loaded.IsFallback || FeaturePartsToggles.IsFeaturePartDisabled(KeepsDynamicData))
        {
            QMLogger.LogDebug($"LoadGameConfig - Clearing dynamic data: {context}");
            _player.ClearDynamicData();
        }
        TakeContent(loaded.Content);
        QMLogger.LogDebug($"Game config loaded: {loaded.Picked.GameConfigVersion}{(loaded.Picked.GameConfigVersion == before ? " (NO CHANGE)" : "")} from {context}");
        LoadingTimeLogger.EndLoadAndSendToTracking(ReloadMeasurement, LocalPlayer.Tracking);
    }

    /// <summary>Uses new content. Everything that depends on the rules is calculated again, now or on the next use.</summary>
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
        // The new rules may switch the log off, if an error fills the logs of all players.
        KalnViewLogger.SetEnabled(IsLogging);
    }
}
