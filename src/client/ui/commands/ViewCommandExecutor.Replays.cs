using KalnBattle;
using KalnMeta;

namespace KalnClient;

// Battles that were fought before
public sealed partial class ViewCommandExecutor
{
    private const float FetchSeconds = 30;

    /// <returns>False for a mode whose battles players cannot watch.</returns>
    public bool StartUserReplayMatch(Replay replay)
    {
        if (AReplayGameModeStrategy.For(replay, menus) is not { } strategy) return false;
        var globals = Globals.Get()!;
        // Members show each other their battles in the chat of the guild.
        menus.visualQuery.OverrideTargetMenuWhenGoingBackToMeta(InitialScreenAfterLoading.Guilds, null, preceedMetaPopups: false);
        StartMatch(new UserReplayGameModeSource(replay, strategy, menus.Player.UnitProgression, globals.logger, menus, menus.Settings, globals.gameViewsRoutineStarter), checkIfAlreadyRunning: true);
        return true;
    }

    public void FetchAndPlayReplay(string replayId, IReplayMetaDataDto metaData)
    {
        if (metaData is not GuildBossReplayMetaDataDto)
        {
            ShowSimpleMessagePopup("UI/GuildScreen_Replay_Fetching_Error", null);
            return;
        }
        // Whoever does not want to wait any longer is not led into a battle later.
        var isWaiting = true;
        ShowLoadingPopupWithTimeout("UI/GuildScreen_Replay_Fetching_InProgress", FetchSeconds, Fail, () => isWaiting = false);
        menus.Player.ReplayProgression.FetchGuildBossReplay(replayId, (result, text) =>
        {
            if (!isWaiting) return;
            var replay = result == FetchReplayResult.Error ? null : ReplaySerializer.DeserializeReplay(text).Replay;
            if (replay == null || !ReplayScene.CanBegin(replay))
            {
                Fail();
                return;
            }
            isWaiting = false;
            HideLoadingPopup();
            if (!StartUserReplayMatch(replay)) ShowSimpleMessagePopup("UI/GuildScreen_Replay_Fetching_Error", null);
        });

        void Fail()
        {
            if (!isWaiting) return;
            isWaiting = false;
            HideLoadingPopup();
            ShowSimpleMessagePopup("UI/GuildScreen_Replay_Fetching_Error", null);
        }
    }
}
