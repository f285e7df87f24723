/*
 * Plays each ability named in a list through a battle scene and compares what was seen, told and
 * heard with three stored diaries. The main test loads the game content once and walks the list in
 * a single World, while Shoot opens the battle, runs the row's actions frame by frame and returns
 * the three records. Because the world is shared, the scene is cleared and the clock restarted
 * before the next name. Differences are gathered and reported together at the end. A second test
 * keeps the film diary free of names that are no longer in the list.
 */
using System.Text.RegularExpressions;
using Art;
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient.Tests;

/// <summary>What is seen of abilities, from the sign beside the caster to the last light.</summary>
[Trait("Seconds", "20")]
public sealed partial class AbilityFilmTests
{
    /// <summary>
    /// Counted in steps of 1/30 s: a wait gives up after 900 frames, or 30 s of the world's time,
    /// with 14 frames (about 0.47 s) before the recording and 12 (0.4 s) after it.
    /// </summary>
    private const int MostFrames = 900, BeforeFirst = 14, AfterLast = 12;
    private const float Frame = 1 / 30f;

    /// <summary>
    /// All three are asked by the same ability name, so one row can differ in its film, its words
    /// and its sounds independently.
    /// </summary>
    private static readonly Diary _diary = new("client", "battleview", "visuals", "AbilityFilm.txt"), _words = new("client", "battleview", "visuals", "AbilityWords.txt"),
        _sounds = new("client", "battleview", "visuals", "AbilitySounds.txt");

    /// <summary>Rows of the abilities' tests. Together they reach nearly all that shows abilities; whoever writes a new move adds a row that uses it.</summary>
    private static readonly string[] _names =
    [
        "ActOfFaith", "precision_shot", "AggressiveOnslaught", "AirshipStrike", "AncientFury", "AnvilShield", "ArcaneShield", "ArmouredMight", "BasiliskBarrage", "BattleFocus", "BattleTinkerer", "BeaconOfRage", "BeeSwarm", "BlackRage", "Bleeding",
        "BlisteringAssault", "Blizzard", "BloodyFury", "BossAdjutant", "Bounce", "BrazierOfHolyFire", "BreathOfSilence", "Brem_StoopingFalcon", "broken_ice", "BrunhalRocketLauncher", "called_from_below",
        "Burrow", "Burrowers_Appear", "CallToDarkness", "Catalyst", "charge_through_giant", "CobraPush", "ControlEdict", "CordClaw", "CorranditeGreatsword", "CrushingClaws", "CultDemagogue",
        "CyclicPulseBlaster", "Daemon", "DaemonicOrdnance", "DaGreatHurrok", "DeathFromAbove", "DecoysAndMisdirection", "DesertStrider", "dissipate_magic", "DiveBombing", "DovozHound",
        "DragonCryBlue", "DragonFlyAway", "DragonSlashBlue", "DutyEternal", "EarlyWarningOverride", "EjectEject", "ElectroShock", "EmptyTheNet", "EnemyOfTheCrown", "EntropyCannons",
        "EnvEndBombardment", "EnvStartProtection", "ExemplarOfTheMesharo", "ExplosivePresents", "far_present", "FearedInterrogator", "FearOfTheUnseen", "FestrangMortar", "FiringPosition", "FlameShield",
        "FlamesOfMutation", "FlarretsStrikeAndFullThrottle", "for_honor_guard", "FrenziedFiring", "GavrusksPlagueWind", "GazeOfOstrevan", "cage_breaks", "GreatFrostAxe", "GrimRetribution",
        "Grudgemaul", "Guard", "GuildBossRunAway", "GunnersKillOnSight", "HadesAutocannons", "HammerOfWrath", "HarbingerOfDestruction", "Harmonize", "HawkEye", "HeavyRailRifle", "jolted_machine",
        "HeraldOfTheApocalypse", "HereWeCome", "HeroicFusillade", "HornOfDespair", "Hurrok", "IceAssembly", "ImpossibleForm", "IronAssembly", "ItItches", "ItsGonnaBlow", "jumping_arrow",
        "KelpwenTadpoleEvolution", "KillCommand", "KissOfDeath", "LegacyOfCombat", "LifeSteal", "Lifewards", "last_weapons", "LightOfCaldreth", "LivingBatteringRam", "LordOfTempests", "MacroPlasmaIncinerator", "MassHeal",
        "MasterAnnihilator", "MechRepair", "MegaShooterMayhem", "MegaShooterMisfire", "MendSteed", "Meteorite", "MindControl", "mined_landing", "MomentShackle", "mortar_on_weakened", "MurderOfCrows", "OptimizedGait",
        "outlived_shots", "OverwhelmingWrath", "Phantyx", "PlasmaCannon", "PoisonPuffer", "PokkaPokkaPokka", "PoundThemToDust", "PowerUp_Armor", "PowerUp_Bomb", "PowerUp_Damage", "PowerUp_Health",
        "PowerUp_HeroSpawn", "PowerUp_Hits", "PowerUp_Resurrect", "ProperKilly", "ProphetOfBrammAndPlodd", "ProvokingSnap", "PsychicFortress", "RadBombardment", "RainOfIce", "RammingSpeed", "RapidShot", "ReapingScythe",
        "RebuildingProtocols", "recovery", "refreshed", "ReinforcedHiveNode", "Repair", "ResurrectionOrb", "rising_boss", "RitesOfRestoration", "RK36SniperDroneSquad", "RockForm", "SaviorProtocols",
        "SeekerMissileFrequencyLock", "SereneUnifier", "serpent_vengeance", "ShadewalkerAbility", "ShadowInTheVoid", "shell", "Shotsquall", "SkarvelVrazz", "Skullsmasher", "SlayMaimSear",
        "Slush", "SolarAtomizer", "SorcerousFacade", "SoulHunger", "SpawnSkitterlings", "SpiritLeech", "SporeMineLauncher", "StarPower", "stooping_falcon", "stormed", "adaptive_strategy",
        "SummaryExecution", "SupplyCrate", "SupplyDrop", "swallowed", "SwordStorm", "SwornProtector", "TacticalPrecision", "TestDamageMachine", "TheLantern", "TheQuickening",
        "TheWailingDoomStrikes", "TheWailingDoomSweeps", "TheWrathOfUlveshUnleashed", "ThunderousAssault", "TimeFlux", "ToadstoolSpores", "TreasonOfZavrith", "TwinSeekerMissileSystem",
        "BossBreathFire", "Incursion", "raided", "slashed_together",
        "trampled", "TwistedScience", "Ulcrath", "UnbridledCarnageReworked", "UnparalleledFerocity", "UnstoppableMomentumReworked", "ValkyrieStrike", "Vastreel", "watched_fusillade", "watched_leap", "wave", "WeakerRearArmour",
        "WormAttack", "WrathfulDevotion", "wreckage_multi", "ZavrithsFirestorm",
    ];

    /// <summary>To open a scene takes long, but for one that follows another in the same world.</summary>
    [Fact]
    public void TheDiaryOfAbilitiesHolds()
    {
        var folder = System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!;
        ArtFamilies.Define();
        var content = GameContent.Load(folder);
        Looks.Know(content.Config.units);
        TestBattleContent battles = new(content);
        // ToDictionary throws if two rows share a name, and the lookup in the loop throws if a
        // listed name has no row.
        var rows = AbilityRow.ReadAll(System.IO.Path.Combine(folder, "testing", "abilities"), battles.FindOwner).ToDictionary(it => it.Name);
        using Diary.StillClock clock = new();
        using World world = new(new(540, 960));
        Terms.Start(Diary.Language);
        List<string> faults = [];
        foreach (var name in _names)
        {
            // An assertion that fails inside Shoot ends the whole test at once; only differences
            // from the diaries are collected and let the loop go on.
            var (film, words, heard) = Shoot(world, rows[name], battles);
            // A diary that finds no fault gives null, and OfType drops it.
            faults.AddRange(new[] { _diary.FindFault(name, film), _words.FindFault(name, words), _sounds.FindFault(name, heard) }.OfType<string>());
            // Shoot opens the eyes for its recording; they are shut here so that clearing this
            // scene and opening the next happen with them closed.
            BattleSenses.AreEyesOpen = false;
            BattleScene.Clear();
            world.RestartClock();
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    /// <summary>
    /// Except looks one way only: a diary entry without a name in the list fails, while a name
    /// without an entry is left to the main test.
    /// </summary>
    [Fact]
    public void EachLineOfTheDiaryBelongsToAnAbility() => Assert.Empty(_diary.Names.Except(_names));

    /// <returns>Also what the panel tells of everybody that it did not tell before, and what is heard.</returns>
    private static (List<string> Film, List<string> Words, List<string> Heard) Shoot(World world, AbilityRow row, TestBattleContent battles)
    {
        // Seeding for each ability keeps its record independent of how many random numbers the
        // abilities before it drew.
        KalnCore.Seeds.Repeat(1);
        Rng.Seed(1);
        var view = BattleScene.Open(row.CreateBattle(battles), AbilityRow.Seed, speed: 2, autoPlay: false, tellsTurns: false);
        // The chain gives null while there is no runner or state yet, and comparing with true
        // counts that as not ready. Past this point the runner is used without checks.
        Assert.True(Wait(() => view.Runner?.Match.GetState()?.IsMatchRunning() == true), $"{row.Name}: the battle does not begin");
        for (var i = 0; i < BeforeFirst; i++) world.Step(Frame);
        TestBattle battle = new(view.Runner);
        BattleNumbers numbers = new(view.Runner.Configuration!.Abilities, view.Runner.Configuration.Effect, view.Runner.Configuration.EnvironmentAbilities, view.Runner.LocalizationQuery);
        BattleSenses.AreEyesOpen = true;
        // The first Tell is the baseline that is subtracted at the end, so it must be taken before
        // any action runs. Listen gives back a function, which is called once the last frame is
        // over.
        var (film, words, listen) = (BattleFilm.Begin(view), Tell(), BattleSenses.Listen());
        foreach (var action in row.Test.Actions)
        {
            battle.Run(action);
            // The condition holds at once, so the wait lasts until the views are up to date, but
            // at least one frame. Wait asks the condition before IsUpToDate, and so the film looks
            // at each frame on the way, not just at the last.
            Assert.True(Wait(() =>
            {
                film.Look();
                return true;
            }), $"{row.Name}: the battle stands still");
        }
        // The views may be up to date while lights still fade, so a fixed tail of frames is filmed
        // without asking for readiness.
        for (var i = 0; i < AfterLast; i++)
        {
            world.Step(Frame);
            film.Look();
        }
        return (film.Tell(), Diary.Except(Tell(), words), listen());

        // The unit's id stands before each line of its tooltip, so that the same text on two units
        // stays two entries: "<b>Armour</b> 3" on unit 7 becomes "7: Armour 3".
        List<string> Tell() => [.. view.GameViews.GetAllUnitViews().SelectMany(unit => UnitTooltips.All(unit, numbers).Split('\n').Select(it => $"{unit.UnitId}: {Style().Replace(it, "")}"))];

        // Steps the world before it asks, so even a condition that already holds costs one frame.
        // It gives false after MostFrames, and the caller turns that into a failure naming the
        // row.
        bool Wait(Func<bool> isReady)
        {
            for (var i = 0; i < MostFrames; i++)
            {
                world.Step(Frame);
                if (isReady() && view.GameViews.IsUpToDate) return true;
            }
            return false;
        }
    }

    /// <summary>
    /// Matches from "&lt;" to the next "&gt;", so "&lt;i&gt;5&lt;/i&gt;" leaves "5"; a "&lt;" that
    /// is never closed stays in the text.
    /// </summary>
    [GeneratedRegex("<[^>]*>")] private static partial Regex Style();
}
