/*
 * Fetches a guild boss replay behind a loading popup and hands it to the battle system. The
 * command is registered when it is created, so each way out has to pass through CancelCommand to
 * unregister it. The _isWaiting flag lets only the first outcome count, be it the answer, a
 * failure or a cancel.
 */
using KalnBattle;
using KalnMeta;

namespace KalnClient;

public sealed partial class ViewCommandExecutor
{
    public void FetchAndPlayReplay(string replayId, IReplayMetaDataDto metaData) => new FetchAndPlayReplayCommand(this, menus).Execute(replayId, metaData);
}

/// <summary>Loads the replay of an earlier battle and plays it, unless the player has cancelled or begun another battle meanwhile.</summary>
public sealed class FetchAndPlayReplayCommand(IViewCommandExecutor viewCommandExecutor, MenuSystems menus) : ViewCommandBase(viewCommandExecutor)
{
    private const float FetchSeconds = 30;

    private bool _isWaiting = true;

    public void Execute(string replayId, IReplayMetaDataDto metaData)
    {
        if (metaData is not GuildBossReplayMetaDataDto)
        {
            CancelCommand();
            TellError();
            return;
        }
        ViewCommandExecutor.ShowLoadingPopupWithTimeout(KalnLocalization.Guilds.Chat.Replay.Fetching_InProgress, FetchSeconds, Fail, CancelCommand);
        menus.Player.ReplayProgression.FetchGuildBossReplay(replayId, (result, text) =>
        {
            if (!_isWaiting) return;
            // The text is read only when the fetch succeeded; a replay that comes out as null
            // fails in the same way.
            var replay = result == FetchReplayResult.Error ? null : ReplaySerializer.DeserializeReplay(text).Replay;
            if (replay == null)
            {
                Fail();
                return;
            }
            // Ends the command before the battle starts, so that a late timeout is ignored by
            // Fail.
            CancelCommand();
            ViewCommandExecutor.HideLoadingPopup();
            if (!menus.Battles!.StartUserReplayMatch(replay)) TellError();
        });
    }

    /// <summary>
    /// Also serves as the normal ending.
    /// </summary>
    public override void CancelCommand()
    {
        _isWaiting = false;
        FinishCommand();
    }

    private void Fail()
    {
        if (!_isWaiting) return;
        CancelCommand();
        ViewCommandExecutor.ShowLoadingErrorPopup(KalnLocalization.Guilds.Chat.Replay.Fetching_Error, null);
    }

    private void TellError() => ViewCommandExecutor.ShowSimpleMessagePopup(KalnLocalization.Guilds.Chat.Replay.Fetching_Error, null);
}
