/*
 * Plays guild wars through a local player whose clock is moved by hand, and checks member names,
 * the battle log and the whole course by taps. Each test clears the configured war start, makes a
 * player, sets the clock, wins 30 battles and joins a guild, in that order. After a jump in time,
 * bounded loops let the game catch up until the wanted phase or log entry is there. The first two
 * tests do this with the player's update and its services, the last by stepping the scene world.
 */
using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

public sealed class GuildWarGameTests : IDisposable
{
    /// <summary>Guilds take their places then.</summary>
    private static readonly DateTime _preparation = new(2026, 12, 28, 12, 0, 0, DateTimeKind.Utc);

    /// <summary>
    /// xUnit makes a new instance for each test case, so each case loads content before changing
    /// its global settings.
    /// </summary>
    private readonly GameContent _content = GameContent.Load(Folders.Content);

    /// <summary>
    /// The clock in TimeManager is static and would outlive the test, so it is put back after each
    /// case.
    /// </summary>
    public void Dispose() => TimeManager.SetTimeTravel(0, null);

    [Theory, InlineData("lanternmarch"), InlineData("saltandash")]
    public void NobodyMeetsANamesakeInAWar(string guild)
    {
        _content.Global.general.enableGuildWarAt = default;
        LocalPlayer player = new(_content, folder: null);
        player.Data.debug.SetTimeTravel(0, _preparation);
        MadeUpPlayer.WinBattles(player, 30);
        MadeUpPlayer.JoinGuild(player, guild);
        var war = player.Progression.GuildWarPhaseProgression;
        // Noon on 31 December. The loop gives up quietly after 100 rounds, so the assertions below
        // must show whether the war came.
        player.Data.debug.SetTimeTravel(0, _preparation.AddDays(3));
        for (int i = 0; i < 100 && !war.IsGuildWarActive(); i++)
        {
            player.Update();
            player.Services.Settle();
        }
        // One list of names per side, kept apart so that each side can be checked for members
        // first.
        var names = new[] { FrontLineAffiliation.Friendly, FrontLineAffiliation.Enemy }.Select(side => war.GetTeamData(side)!.guildWarGuildData!.members!.ConvertAll(member => member.displayName)).ToList();
        // Without this, a side with no members would pass the check for distinct names.
        Assert.All(names, Assert.NotEmpty);
        // Both sides are joined into one sequence, so a name shared between friend and enemy fails
        // as well as one repeated within a guild.
        Assert.Distinct(names.SelectMany(side => side));
    }

    /// <summary>Whoever has been ahead of the calendar comes back to a war that is yet to begin.</summary>
    [Fact]
    public void NobodyHasFoughtInAWarThatIsStillPrepared()
    {
        _content.Global.general.enableGuildWarAt = default;
        // A real folder is needed here, because the second player has to start from what the first
        // one kept.
        var folder = Directory.CreateTempSubdirectory("kaln-war").FullName;
        LocalPlayer player = new(_content, folder);
        player.Data.debug.SetTimeTravel(0, _preparation.AddDays(-1));
        MadeUpPlayer.WinBattles(player, 30);
        MadeUpPlayer.JoinGuild(player);
        // From 27 December the clock jumps to 1 January, and later goes back to 28 December for
        // the second player.
        player.Data.debug.SetTimeTravel(0, _preparation.AddDays(4));
        GoOn(() => CountBattles(player.Progression.GuildWarPhaseProgression) > 0);
        // Proves that there were battles before the state is kept; otherwise the zero expected
        // later would prove nothing.
        Assert.NotEqual(0, CountBattles(player.Progression.GuildWarPhaseProgression));
        player.Keep();

        player = new(_content, folder);
        player.Data.debug.SetTimeTravel(0, _preparation);
        var preparation = player.Progression.GuildWarPreparationPhaseProgression;
        GoOn(preparation.IsPreparationPhaseActive);
        Assert.True(preparation.IsPreparationPhaseActive());
        Assert.Equal(0, CountBattles(preparation));
        Directory.Delete(folder, true);

        // Runs at most 200 rounds and stops as soon as the condition holds. It does not fail by
        // itself, so callers assert the outcome afterwards.
        void GoOn(Func<bool> isThere)
        {
            for (int i = 0; i < 200 && !isThere(); i++)
            {
                player.Update();
                player.Services.Settle();
            }
        }

        // Takes the shared interface, so the same count serves both war and preparation. A missing
        // log counts as zero battles.
        static int CountBattles(IGuildWarsSharedState state) => state.GetLatestActivityLogs()?.Count(entry => entry is BattleFinishedGuildWarActivityLogEntryDto) ?? 0;
    }

    /// <summary>By taps: a zone, the heroes who hold it, and an attack once the war has begun.</summary>
    [Fact, Trait("Category", "Slow")]
    public void AWarIsPreparedAndFought()
    {
        _content.Global.general.enableGuildWarAt = default;
        using var world = GameWorld.Open();
        LocalPlayer player = new(_content, folder: null);
        player.Data.debug.SetTimeTravel(0, _preparation);
        MadeUpPlayer.WinBattles(player, 30);
        MadeUpPlayer.JoinGuild(player);
        // Collected from before the application opens, and expected to be still empty at the very
        // end.
        List<string> errors = GameWorld.ListErrors(world);
        KalnApplication.Open(_content, player);
        NewPlayerTests.Tap(world, "UI/Tabs_Battle");
        MenuSystems menus = Globals.Get().menuSystems;
        var (preparation, war) = (player.Progression.GuildWarPreparationPhaseProgression, player.Progression.GuildWarPhaseProgression);
        // The line to the guild tells of the war.
        player.Data.debug.SetTimeTravel(0, _preparation.AddMinutes(2));
        // At most 600 steps of a fifteenth of a second, which is 40 seconds of world time.
        for (int i = 0; i < 600 && !preparation.IsPreparationPhaseActive(); i++) world.Step(1 / 15f);
        Assert.True(preparation.IsPreparationPhaseActive());

        menus.viewCommandExecutor.ToGuildWars(true);
        CloseWelcome("UI/GuildWars_WelcomePopup_ContinueButton_Welcome");
        NewPlayerTests.Tap(world, "UI/GuildWars_MainView_Attack_Button");
        // The zone's id becomes part of the name to tap, so a zone whose first part is still
        // unoccupied is looked up in the data first.
        WarZoneDto free = preparation.GetTeamData(FrontLineAffiliation.Friendly)!.defendingFrontline.GetAllWarZones().First(zone => !zone.zonePart1!.IsOccupied());
        NewPlayerTests.Tap(world, $"Zone_{free.zoneId}");
        NewPlayerTests.Tap(world, "OpenZone");
        NewPlayerTests.Tap(world, "UI/GuildWars_WarZone_Claim");
        NewPlayerTests.Tap(world, "LineUpAct");
        NewPlayerTests.Tap(world, "UI/GuildWars_LineUp_Fill");
        NewPlayerTests.Tap(world, "UI/GuildWars_LineUp_FillOthers");
        NewPlayerTests.Tap(world, "UI/GuildWars_GenericMessagePopup_Confirm");
        // One tap sends all others who are free to the line-ups that are left.
        var defending = preparation.FindMyZonePart()!.warZoneSlots!.ConvertAll(slot => slot.defendingUnits!.Count(unit => !unit.isNpc));
        Assert.Equal(GuildWarsDefence.Places, defending[0]);
        // Heroes or places run out first. If there were 3 line-ups of 5 places, 12 heroes would
        // give 12 and 20 heroes would give 15.
        Assert.Equal(Math.Min(player.Progression.UnitProgression.GetUnlockedUnits().Count(), defending.Count * GuildWarsDefence.Places), defending.Sum());

        player.Data.debug.SetTimeTravel(0, _preparation.AddDays(3));
        for (int i = 0; i < 600 && !war.IsGuildWarActive(); i++) world.Step(1 / 15f);
        Assert.True(war.IsGuildWarActive());
        menus.viewCommandExecutor.ToGuildWars(true);
        NewPlayerTests.Tap(world, "UI/GuildWars_MainView_Attack_Button");
        NewPlayerTests.Tap(world, "OpenZone");
        NewPlayerTests.Tap(world, "LineUpAct");
        // Read before the attack, so that the running battle can be shown to have cost exactly one
        // attempt.
        int attempts = war.GetAttemptsLeft();
        NewPlayerTests.Tap(world, "UI/GuildWars_WarView_GoToAttack_Button");
        Assert.NotNull(NewPlayerTests.Await(world, "StartBattle"));
        KalnMainView battle = SceneObject.FindAll<KalnMainView>()[0];
        // Whoever fights is spent, so nobody stands there before the player has chosen.
        Assert.Empty(battle.GameViews.GetPlaceholderUnitViews());
        // One tap brings those whose power the preview has told.
        NewPlayerTests.Tap(world, "RemoveAll");
        Assert.Equal(GuildWarsDefence.Places, battle.GameViews.GetPlaceholderUnitViews().Count);
        NewPlayerTests.Tap(world, "StartBattle");
        Assert.NotNull(NewPlayerTests.Await(world, "Pause"));
        Assert.Equal(attempts - 1, war.GetAttemptsLeft());
        IUnitProgression units = player.Progression.UnitProgression;
        // Leaves each hero one point short of the level's maximum: at 40 of 100 it grants 59,
        // which makes 99. Any experience from the win then suffices to rise.
        foreach (IUnitModel hero in units.GetUnlockedUnits()) units.GrantXpLocally(hero.Id, hero.GetXp().MaxXpForLevel - hero.GetXp().CurrentXp - 1);
        // Ends the battle as won without playing it out.
        SceneObject.FindAll<KalnMainView>()[0].GameViews.CheatFinishBattleAction!(BattleEndReason.PlayerWon);
        // Whoever rises does so before the server has granted it.
        Assert.Contains(SceneObject.FindAll<AnimatedUnitXpProgressBar>(), it => it.ShouldAnimateLevelUp());
        NewPlayerTests.Tap(world, "Continue");
        Beside.Wait(() => !Loader.IsLoading() && SceneObject.FindAll<GuildWarsWarView>().Any(it => !it.IsHidden()), () => world.Step(1 / 15f));
        Assert.NotEmpty(war.GetExhaustedUnits());

        // Who waits too long before a battle has lost the attack, and is not left there.
        NewPlayerTests.Tap(world, "OpenZone");
        NewPlayerTests.Tap(world, "LineUpAct");
        NewPlayerTests.Tap(world, "UI/GuildWars_WarView_GoToAttack_Button");
        Assert.NotNull(NewPlayerTests.Await(world, "StartBattle"));
        // Twenty minutes pass while the battle still waits for its start, and StartBattle is never
        // tapped this time.
        player.Data.debug.SetTimeTravel(0, _preparation.AddDays(3).AddMinutes(20));
        NewPlayerTests.Tap(world, "Continue");
        Beside.Wait(() => !Loader.IsLoading() && SceneObject.FindAll<GuildWarsWarView>().Any(it => !it.IsHidden()), () => world.Step(1 / 15f));
        Assert.Contains(SceneObject.FindAll<GuildWarsWarView>(), it => !it.IsHidden());
        // An attack of somebody else has weakened them, and they tell so.
        foreach (WarZoneDto zone in war.GetTeamData(FrontLineAffiliation.Enemy)!.defendingFrontline.GetAllWarZones())
            for (int i = 0; i < 2; i++) war.ReduceHpUsingAttemptDebuffAndIncreaseCounter(zone.zoneId, 0, i, onlyApplyMaxHealth: true);
        NewPlayerTests.Tap(world, "OpenZone");
        Assert.NotNull(NewPlayerTests.Await(world, "LineUpAct"));
        // Fact is a scene component here, not the xUnit attribute. The right one is known by being
        // active and having the "down" icon among its children, and is tapped at its centre on
        // screen.
        Fact weaker = SceneObject.FindAll<Fact>().First(it => it.SceneObject.ActiveInHierarchy && it.GetInChildren<Image>().Any(sign => sign.Sprite == Engine.Views.Theme.Icon("down")));
        EventRouter.TapAt(weaker.RectTransform.OnScreen().Center);
        // Thirty steps are two seconds of world time, in which the explanation can appear.
        for (int i = 0; i < 30; i++) world.Step(1 / 15f);
        Assert.Contains(SceneObject.FindAll<TextLabel>(), it => it.SceneObject.ActiveInHierarchy && it.Text == "Guild Wars Attempts Debuff Info 1");

        // Nothing counts in a war that has ended meanwhile.
        NewPlayerTests.Tap(world, "LineUpAct");
        NewPlayerTests.Tap(world, "UI/GuildWars_WarView_GoToAttack_Button");
        Assert.NotNull(NewPlayerTests.Await(world, "StartBattle"));
        // Nine days after the war was entered, with the player again waiting before a battle.
        player.Data.debug.SetTimeTravel(0, _preparation.AddDays(12));
        Assert.NotNull(NewPlayerTests.Await(world, "UI/UI_Message_Popup_Button_Okay"));
        Assert.Contains(SceneObject.FindAll<Localize>(), it => it.Term == "UI/LegendaryEvent_Tooltip_Play_After_Event");
        // The message must come instead of a result, so no end screen may exist.
        Assert.Empty(SceneObject.FindAll<EndScreen>());
        NewPlayerTests.Tap(world, "UI/UI_Message_Popup_Button_Okay");
        // Closing the message has to end the battle too, and that may take some steps.
        Beside.Wait(() => !RunningBattle.IsActive, () => world.Step(1 / 15f));
        Assert.False(RunningBattle.IsActive);
        Assert.Empty(errors);

        // The welcome is optional: if the button does not turn up, Await gives null and nothing is
        // tapped.
        void CloseWelcome(string button)
        {
            if (NewPlayerTests.Await(world, button) != null) NewPlayerTests.Tap(world, button);
        }
    }
}
