using KalnBattle;
using KalnMeta;

namespace KalnClient;

// Battles that were fought before
public sealed partial class ViewCommandExecutor
{
    private const float FetchSeconds = 30;

    public void FetchAndPlayReplay(string replayId, IReplayMetaDataDto metaData)
    {
        if (metaData is not GuildBossReplayMetaDataDto)
        {
            ShowSimpleMessagePopup(KalnLocalization.Guilds.Chat.Replay.Fetching_Error, null);
            return;
        }
        // Whoever does not want to wait any longer is not led into a battle later.
        var isWaiting = true;
        ShowLoadingPopupWithTimeout(KalnLocalization.Guilds.Chat.Replay.Fetching_InProgress, FetchSeconds, Fail, () => isWaiting = false);
        menus.Player.ReplayProgression.FetchGuildBossReplay(replayId, (result, text) =>
        {
            if (!isWaiting) return;
            var replay = result == FetchReplayResult.Error ? null : ReplaySerializer.DeserializeReplay(text).Replay;
            if (replay == null)
            {
                Fail();
                return;
            }
            isWaiting = false;
            HideLoadingPopup();
            if (!menus.Battles!.StartUserReplayMatch(replay)) ShowSimpleMessagePopup(KalnLocalization.Guilds.Chat.Replay.Fetching_Error, null);
        });

        void Fail()
        {
            if (!isWaiting) return;
            isWaiting = false;
            ShowLoadingErrorPopup(KalnLocalization.Guilds.Chat.Replay.Fetching_Error, null);
        }
    }
}
