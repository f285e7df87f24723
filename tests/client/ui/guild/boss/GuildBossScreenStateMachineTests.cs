using KalnMeta;
using Xunit;

namespace KalnClient.Tests;

/// <summary>On a page, a guild and commands that only write down what they are asked for.</summary>
public sealed class GuildBossScreenStateMachineTests
{
    /// <summary>
    /// Calls to the page that are not named here go unrecorded, so tests do not depend on them.
    /// </summary>
    private static readonly string[] _updates = [nameof(IGuildBossScreen.UpdateBossHealth), nameof(IGuildBossScreen.UpdateBossHealthImmediately), nameof(IGuildBossScreen.UpdateEncounters),
        nameof(IGuildBossScreen.UpdateGuildMemberBattleActivities), nameof(IGuildBossScreen.ShowAllTiersOfCurrentSeason), nameof(IGuildBossScreen.ResetForStateSwitch)];

    private readonly List<string> _asked = [];
    private readonly GuildBossScreenStateMachine _machine;
    private GuildBossLogicState _state = GuildBossLogicState.SeasonRunning;
    private Action? _onPopupClosed;

    public GuildBossScreenStateMachineTests()
    {
        _machine = new(
            Answers.Create<IGuildBossProgression>((question, _) => question == nameof(IGuildBossProgression.GetCurrentState) ? _state : null),
            Answers.Create<IViewCommandExecutor>((question, arguments) =>
            {
                _asked.Add(question);
                // The last Action among the arguments is taken for the one that reports the
                // closing. A command without one sets the field back to null, so it belongs to the
                // latest command.
                _onPopupClosed = arguments.OfType<Action>().LastOrDefault();
                return null;
            }),
            Answers.Create<IGuildBossScreen>((question, _) =>
            {
                if (_updates.Contains(question)) _asked.Add(question);
                return null;
            }), Answers.Create<IFeatureUnlocker>((_, _) => null), Answers.Create<IMetaGameTutorialStarter>((_, _) => null));
        _machine.HandleOnScreenShown();
        _asked.Clear();
    }

    [Fact]
    public void WhatHappensDuringABriefingIsShownAfterItInItsOrder()
    {
        _machine.OnBriefingOpened();
        _machine.HandleOnGuildBossEncounterKilled();
        _machine.HandleOnGuildBossEncounterCompleted();
        _machine.HandleOnEncountersChanged();
        _machine.HandleOnGuildBossHealthUpdated();
        _machine.HandleOnGuildBossHealthUpdated();
        Assert.Empty(_asked);
        _machine.OnBriefingClosed();
        // Five events leave three calls. What was reported twice is shown once, and the health is
        // set with UpdateBossHealthImmediately, where an event outside a briefing brings
        // UpdateBossHealth, as the end of this test shows.
        Assert.Equal([nameof(IGuildBossScreen.UpdateBossHealthImmediately), nameof(IGuildBossScreen.UpdateEncounters), nameof(IGuildBossScreen.UpdateGuildMemberBattleActivities)], _asked);
        _asked.Clear();
        _machine.OnBriefingClosed();
        Assert.Empty(_asked);
        _machine.HandleOnGuildBossHealthUpdated();
        Assert.Equal([nameof(IGuildBossScreen.UpdateBossHealth)], _asked);
    }

    [Fact]
    public void AnotherBossIsShownWithoutLeavingTheState()
    {
        // _state is still SeasonRunning, so the content is shown anew without ResetForStateSwitch.
        // After rendering was disabled the page is reset as well, though the state is the same.
        _machine.HandleOnGuildBossStateChanged();
        Assert.Equal([nameof(IGuildBossScreen.ShowAllTiersOfCurrentSeason)], _asked);
        _asked.Clear();
        _machine.DisableRendering();
        _machine.HandleOnGuildBossStateChanged();
        Assert.Empty(_asked);
        _machine.EnableRendering();
        Assert.Equal([nameof(IGuildBossScreen.ResetForStateSwitch), nameof(IGuildBossScreen.ShowAllTiersOfCurrentSeason)], _asked);
    }

    /// <summary>Whoever has closed the popup sees what comes next, even if that has come at once.</summary>
    [Theory]
    [InlineData(GuildBossLogicState.BossRewardPending, nameof(IViewCommandExecutor.ShowGuildBossRewardPopup))]
    [InlineData(GuildBossLogicState.SeasonRewardPending, nameof(IViewCommandExecutor.ShowGuildBossSeasonEndRewardPopup))]
    public void ARewardKeepsThePageUntilItIsTaken(GuildBossLogicState state, string popup)
    {
        _state = state;
        _machine.HandleOnGuildBossStateChanged();
        Assert.Equal([nameof(IGuildBossScreen.ResetForStateSwitch), popup], _asked);
        _asked.Clear();
        // The season runs on while the popup is still open. The change must wait until the popup
        // reports that it was closed.
        _state = GuildBossLogicState.SeasonRunning;
        _machine.HandleOnGuildBossStateChanged();
        Assert.Empty(_asked);
        _onPopupClosed!();
        Assert.Equal([nameof(IGuildBossScreen.ResetForStateSwitch), nameof(IGuildBossScreen.ShowAllTiersOfCurrentSeason)], _asked);
    }

    [Fact]
    public void ABossThatNobodyHasCountedHasLostNothing()
    {
        // The entry without isBoss is passed over, so 1000 - 400 gives 600 lost and 400 left. A
        // boss with 1200 left of 1000 has lost 0 and not -200, and without any entry for a boss
        // the full 1000 are left.
        Assert.Equal((600, 400), GuildBossGameModeSource.GetDamage(1000, [new() { remainingHP = 5 }, new() { isBoss = true, remainingHP = 400 }]));
        Assert.Equal((0, 1200), GuildBossGameModeSource.GetDamage(1000, [new() { isBoss = true, remainingHP = 1200 }]));
        Assert.Equal((0, 1000), GuildBossGameModeSource.GetDamage(1000, []));
    }
}
