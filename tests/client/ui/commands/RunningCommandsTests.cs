/*
 * Checks that a late answer or prompt shows its text while the menus are open, but not once they
 * were cancelled and hidden for a battle. The theory starts one of two commands, optionally leaves
 * for the battle, then delivers the late event itself and searches the scene for either text.
 */
using Engine;
using KalnBattle;
using KalnMeta;
using Xunit;

namespace KalnClient.Tests;

public sealed class RunningCommandsTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <summary>The server may answer, or ask something itself, when a battle has begun.</summary>
    [Theory]
    [InlineData("deletion", false), InlineData("deletion", true), InlineData("replay", false), InlineData("replay", true)]
    public void WhatMenusWaitForDoesNotFollowIntoABattle(string what, bool isInBattle)
    {
        SettingsPage page = new();
        var menus = page.Begin(SettingsPage.Settings);
        IReplayProgression.OnFetchGuildBossReplayResult? answer = null;
        page.MadeUp.Answer<IReplayProgression>((asked, given) =>
        {
            if (asked != nameof(IReplayProgression.FetchGuildBossReplay)) return null;
            // The callback is kept instead of called, so the reply can be held back until the
            // menus have gone.
            answer = (IReplayProgression.OnFetchGuildBossReplayResult)given[1]!;
            return Answers.None;
        });
        if (what == "replay") menus.viewCommandExecutor.FetchAndPlayReplay("one", new GuildBossReplayMetaDataDto("boss", Rarity.Common));
        else Assert.False(menus.viewCommandExecutor.TryShowRightToBeForgottenFlow(() => { }));
        _world.Wait();
        if (isInBattle)
        {
            menus.CancelRunningCommands();
            menus.HideAllMenus();
            _world.Wait();
        }
        // Set only now, since TryShowRightToBeForgottenFlow had to find nothing to show above; the
        // update event is what brings the new state to the menus.
        page.Player.Data.qmTerms.rightToBeForgottenShowState = RtbfState.SHOW_CONFIRMATION;
        if (what == "replay") answer!(FetchReplayResult.Error, "");
        else GlobalEvents.GameStateUpdatedEveryTime([UserProgressionSaveType.All]);
        _world.Wait();
        Assert.Equal(!isInBattle, SceneObject.FindAll<Localize>().Any(it => it.ActiveAndEnabled
            && (it.Term == KalnLocalization.Guilds.Chat.Replay.Fetching_Error || it.Term == "UI/UserRequestedToBeForgotten_FinalConfirmationPopup_Description")));
    }
}
