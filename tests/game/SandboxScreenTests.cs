/*
 * Drives the sandbox panel as a player would and checks what it builds: choices that outlast a
 * battle or a reload of the scene, a configuration or a hint for each mode, and battles that play
 * to an end. Open comes first, as it defines the art, opens the scene and steps it until the panel
 * is there; Choose and Tap then act on that panel. Load turns the panel's configuration into a
 * battle, directly or through Source for the headless player. Scenes change over several frames,
 * so the tests wait with Run and then look the panel up again.
 */
using Engine;
using KalnBattle;
using KalnClient;
using KalnMeta;

namespace Kaln.Tests;

[Trait("Category", "Slow")]
public class SandboxScreenTests
{
    /// <summary>Afterwards the panel shows what it showed before.</summary>
    [Fact]
    public void ABattleLeadsBackToTheSameChoice()
    {
        using World world = new(new(540, 960));
        var panel = Open(world);
        Choose(panel.GamemodeDropDown, "Territories");
        panel.OnMapLeft();
        panel.DoubleNpcs.On = true;
        Tap(panel, 0, 1, 3);
        Tap(panel, 1, 2);
        var (board, units) = (panel.LevelDropdown.Index, Names(panel));
        // A board other than the first is needed, since index 0 could also be what an untouched
        // panel shows.
        Assert.True(board > 0);
        panel.OnStartHotseat();
        // The pattern wants exactly one main view whose runner exists already; until then the
        // match must not be asked for its state.
        Run(world, () => SceneObject.FindAll<KalnMainView>() is [{ Runner: { } runner }] && runner.Match.GetState().IsMatchRunning());
        Assert.Empty(SceneObject.FindAll<SandboxContainer>());

        Globals.Get().menuSystems.BattleMenus.kalnGameHud.Get()!.BattleSurrenderHandler!();
        Run(world, () => SceneObject.FindAll<SandboxContainer>().Length == 1);
        // The former panel went with its scene, as the empty search above has shown, so the
        // comparison needs the new object.
        panel = SceneObject.FindAll<SandboxContainer>()[0];
        world.Step(1 / 30f);
        Assert.Equal(("Territories", board, true), (panel.GamemodeDropDown.Options[panel.GamemodeDropDown.Index], panel.LevelDropdown.Index, panel.DoubleNpcs.On));
        Assert.Equal(units, Names(panel));

        // Also after a visit without a battle.
        panel.ClearUnits2();
        units = Names(panel);
        SceneLoader.LoadScene(nameof(KalnScene.KalnSandbox));
        // The old panel can still be found while the scene loads, so the wait ends only at a
        // single panel that is another object.
        Run(world, () => SceneObject.FindAll<SandboxContainer>() is [var next] && next != panel);
        world.Step(1 / 30f);
        Assert.Equal(units, Names(SceneObject.FindAll<SandboxContainer>()[0]));
    }

    /// <summary>Modes that the content cannot fill yet say so.</summary>
    [Fact]
    public void EachModeStartsOrTellsWhatIsMissing()
    {
        using World world = new(new(540, 960));
        var panel = Open(world);
        // An earlier choice may have been kept.
        panel.ClearUnits1();
        panel.ClearUnits2();
        Assert.Null(panel.GetSandboxBattleConfig());
        var units = Globals.Get().unitProgression;
        var heroes = panel.GetAllHeroeUnits().Keys.Select(hero => hero.Id).ToList();
        Assert.NotEmpty(heroes);
        Assert.DoesNotContain(heroes, id => units.IsSummon(id) || units.IsNpcConfig(id) || units.IsMachineOfWar(id));
        Tap(panel, 0, 0, 1, 2, 3, 4, 5);
        Tap(panel, 1, 2, 4);
        // Six taps give "6/5": the sixth hero joins the line-up, and the label shows the excess.
        Assert.Equal("6/5", panel.HotseatAmountOfUnitsPlayer1.Text);
        // They fight as the panel says, also if it is told later.
        var level = Assert.Single(SceneObject.FindAll<SandboxScreen>()).HeroLevelInput!;
        level.Text = "1";
        // Text set from code is not typed, so the end of typing is sent by hand; only then is the
        // level compared on heroes chosen earlier.
        level.Ended.Send(level.Text);
        Assert.All(panel.HotseatUnitsPlayers[0], hero => Assert.Equal(1, ((HotseatUnitModel)hero).PROGRESSION_INDEX));
        panel.FactionWarToggle.On = true;
        Dictionary<string, string> kinds = [];
        foreach (var mode in panel.GamemodeDropDown.Options.ToArray())
        {
            Choose(panel.GamemodeDropDown, mode);
            var config = panel.GetSandboxBattleConfig();
            Assert.Equal(config != null, panel.StartButton.Interactable);
            Assert.Equal(mode is not ("Survival" or "CampaignEvent"), panel.Player2Container.SceneObject.ActiveSelf);
            // A mode that cannot start leaves its hint here, so the comparison at the end would
            // show the reason in place of a type name.
            kinds[mode] = config?.GetType().Name ?? panel.Hint.Text;
            if (config != null) Assert.NotNull(Load(config));
            // Those whom the environment brings belong to nobody's line-up.
            var environment = panel.EnvironmentAbilityDropdowns[0];
            // Only CampaignEvent walks through the environment's options; the other modes begin at
            // -1 and skip the loop. Counting down ends at option 0, so the next mode starts from
            // the first one.
            for (var i = mode == "CampaignEvent" ? environment.Options.Count - 1 : -1; i >= 0; i--)
            {
                environment.Index = i;
                Assert.NotNull(Load(panel.GetSandboxBattleConfig()!));
            }
        }
        Assert.Equal(
            [
                "PvP: SandboxPvpBattleConfig", "Campaign: SandboxPvpBattleConfig", "CampaignEvent: SandboxCampaignEventBattleConfig", "Survival: SandboxSurvivalBattleConfig",
                "TreasureBeach: SandboxTreasureBeachBattleConfig", "GuildBoss: SandboxGuildBossBattleConfig", "Waves: SandboxWavesBattleConfig", "Sandbox: SandboxPvpBattleConfig",
                "Territories: SandboxTerritoriesBattleConfig", "Boosts: SandboxBoostsBattleConfig", "Draft: SandboxDraftBattleConfig", "Boosts_Infested: SandboxInfestedBattleConfig",
            ],
            kinds.Select(kind => $"{kind.Key}: {kind.Value}"));
    }

    /// <summary>Abilities of the environment bring units and effects that a mode may not expect.</summary>
    [Theory, InlineData("PvP"), InlineData("Boosts")]
    public void BattlesCanBePlayedWithEachAbilityOfTheEnvironment(string mode)
    {
        using World world = new(new(540, 960));
        var panel = Open(world);
        panel.ClearUnits1();
        panel.ClearUnits2();
        Tap(panel, 0, 0, 4, 7, 10, 13);
        Tap(panel, 1, 1, 5, 8, 11, 14);
        Choose(panel.GamemodeDropDown, mode);
        (panel.HotseatPlayer1HumanToggle.On, panel.HotseatPlayer2HumanToggle.On) = (false, false);
        var enhancement = panel.EnhancementDropdowns[0];
        foreach (var unit in enhancement.UnitSelection) unit.On = true;
        // The dropdowns take turns, and each goes back to 0 afterwards, so an ability and an
        // enhancement are never tried together.
        foreach (var dropdown in (Dropdown[])[panel.EnvironmentAbilityDropdowns[0], enhancement.Dropdown])
        {
            for (var i = 1; i < dropdown.Options.Count; i++)
            {
                dropdown.Index = i;
                var result = HeadlessBattle.Play(new Source(panel.GetSandboxBattleConfig()!), i, verify: false);
                // A battle passes without errors if Failure is null or starts with "nobody wins";
                // a null makes the comparison with false true.
                Assert.True(result.Errors.Count == 0 && result.Failure?.StartsWith("nobody wins") != false, $"{dropdown.Options[i]}: {result}\n{result.Failure}\n{string.Join('\n', result.Errors)}");
            }
            dropdown.Index = 0;
        }
    }

    private sealed class Source(ISandboxBattleConfig config) : IBattleSource
    {
        public BattleConfiguration Create(int seed) => Load(config);
    }

    private static BattleConfiguration Load(ISandboxBattleConfig config)
    {
        var globals = Globals.Get();
        return new SandboxGameModeSource(config, globals.unitProgression, globals.gameConfigData.gameConfigDto!, globals.logger, globals.userProgression.FeatureUnlocker).LoadBattle();
    }

    private static SandboxContainer Open(World world)
    {
        Art.ArtFamilies.Define();
        var content = new ContentBattleSource(1).Content;
        BattleScene.Open(KalnScene.KalnSandbox, content, new LocalPlayer(content, null).Progression);
        for (var i = 0; i < 20; i++) world.Step(1 / 30f);
        return Assert.Single(SceneObject.FindAll<SandboxContainer>());
    }

    /// <summary>
    /// The option has to be in the list, as IndexOf gives -1 for an unknown name.
    /// </summary>
    private static void Choose(Dropdown dropdown, string option) => dropdown.Index = dropdown.Options.IndexOf(option);

    /// <summary>
    /// Units are positions in the container of that player, where 0 means the first player and any
    /// other number the second.
    /// </summary>
    private static void Tap(SandboxContainer panel, int player, params int[] units)
    {
        var widgets = (player == 0 ? panel.HotseatEligibleHeroesContainerPlayer1 : panel.HotseatEligibleHeroesContainerPlayer2).GetInChildren<HeroWidget>();
        foreach (var unit in units) widgets[unit].HandleOnTapped();
    }

    /// <summary>
    /// One string for each player with the ids in their order, so a line-up of the same units in
    /// another order counts as different.
    /// </summary>
    private static List<string> Names(SandboxContainer panel) => [.. panel.HotseatUnitsPlayers.Select(units => string.Join(",", units.Select(unit => unit.Id)))];

    /// <summary>Boards are made beside the game.</summary>
    private static void Run(World world, Func<bool> isDone) => Beside.Wait(isDone, () => world.Step(1 / 30f));
}
