using Art;
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient.Tests;

/// <summary>What is seen of abilities, from the sign beside the caster to the last light.</summary>
public sealed class AbilityFilmTests
{
    private const int Parts = 4, MostFrames = 900, BeforeFirst = 14, AfterLast = 12;
    private const float Frame = 1 / 30f;

    private static readonly Diary _diary = new("client", "battleview", "visuals", "AbilityFilm.txt");

    /// <summary>Rows of the abilities' tests. Together they have all moves and all kinds of visuals; whoever writes a new one adds a row that uses it.</summary>
    private static readonly string[] _names =
    [
        "AggressiveOnslaught", "ArcScourge", "ArmouredMight_Move", "BashorDovozJaws", "BasiliskBarrage", "BattleFatigueSpares", "BattleFocus", "BeaconOfRage", "BeeSwarm", "BlackRage",
        "Blizzard", "BloodyFury", "Bombardment", "BossAdjutant", "BossAdjutant_Old", "BossBreathDarkness", "Bounce", "BrazierOfHolyFire", "BreathOfSilence", "Brem_StoopingFalcon",
        "BrunhalRocketLauncher", "Burrowers", "Burrowers_Appear", "CallInReinforcements", "CallToDarkness", "CobraPush", "CombatRestoratives", "CorranditeGreatsword", "CultDemagogue",
        "CursedOfTheWalkingRot", "DarkTalonStrike", "DaUpheevin", "DecoysAndMisdirection", "DevourAttack", "dissipate_magic", "dragon_cry", "DragonCryBlack", "DragonCryBlue",
        "DragonCryGreen", "DragonEggBlack", "DragonEggBlue", "DragonEggGreen", "DragonEggRed", "DragonFlyAway", "DrawFire", "DutyEternal", "EggLayer", "EjectEject", "EnemyOfTheCrown",
        "EntropyCannons", "EnvEndBombardment", "EnvGarrison", "EnvValkyrieStrike", "Executioner", "ExemplarOfTheMesharo", "FestrangMortar", "FieldsOfFire", "FlarretsStrike", "ForceOfNature",
        "ForHonor", "FrenziedFiring", "FullThrottle", "GauntletsOfSarmane", "GazeOfOstrevan_Attack", "generic_attack", "Gloomdart", "GrapnelLauncher", "GreatFrostAxe", "Grudgemaul",
        "GuildBossRunAway", "GunnersKillOnSight", "HadesAutocannons", "hammer_of_justice", "HarbingerOfDestruction", "Harmonize", "HatefulAssault_ExtraAttack", "HeadClaimer",
        "HellfireShells", "HeroicFusillade", "HolyBrothers", "HornOfDespair", "ImpossibleForm", "InvocationOfMachineVengeance", "Ironbark", "ItItches", "JestersPanoply",
        "kelpwen_egg_evolution", "kelpwen_frog_evolution", "kelpwen_tadpole_evolution", "KelpwenEggEvolution", "KelpwenFrogEvolution", "KelpwenTadpoleEvolution", "KillCommand",
        "KissOfDeath", "LegacyOfCombat", "LethalMiasma", "LifeSteal", "LivingBatteringRam", "LordOfTempests", "MartialApotheosis", "MartialSuperiority", "MasterOfTheTutelaries",
        "MechRepair", "MegaShooterMisfire", "MendSteed", "MindControl", "MortisRound", "MurderOfCrows", "NobleCharge", "pewpew_attack", "Phantasm", "PokkaPokkaPokka", "PoundThemToDust",
        "PowerTrip", "PowerUp_Bomb", "PowerUp_HeroSpawn", "PowerUp_HeroSpawn_OlbrechtPraetor", "PowerUp_HeroSpawn_SwordChampion", "PowerUp_Resurrect", "PraxillaImperatives",
        "PrecisionShot_Aim", "PrecisionShot_Attack", "PriorityReclamation", "PsychicMaelstrom", "QuiravelMissile", "RainOfIce", "RammingSpeed", "RandomAttack", "RapidShot", "RazorClaws",
        "ReapingScythe", "Rejuvenation", "ResurrectionOrb", "RitesOfRestoration", "RoyalGuard_Summon_Protect", "SaviorProtocols", "ScarabHive", "sea_urchin", "Shamblors", "SilentDeath",
        "SkyStrike", "SlayMaimSear", "SpiderWeb", "SpiritBladeSamurai", "SpiritualLeader", "StaffOfStars", "stooping_falcon", "StormOfFlensingBlades", "StormOfWrath", "SummaryExecution",
        "SupplyDrop", "SwornProtector_Protect", "TacticalPrecision", "TaintedMedivark", "Taunt", "TheBetrayer", "TheLantern", "TheQuickening", "Toadstool", "TongueStrike",
        "TreasonOfZavrith", "TunnelingHorror", "TunnelingHorror_Appear", "TwinSeekerMissileSystem", "UnbreakableDuty", "UnbridledCarnage", "UnbridledCarnageReworked", "UnparalleledFerocity",
        "WebChuck", "Wreckage",
    ];

    /// <summary>To open a scene takes long, but for one that follows another in the same world.</summary>
    [Theory, InlineData(0), InlineData(1), InlineData(2), InlineData(3)]
    public void TheDiaryOfAbilitiesHolds(int part)
    {
        var folder = System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!;
        ArtFamilies.Define();
        var content = GameContent.Load(folder);
        Looks.Know(content.Config.units);
        TestBattleContent battles = new(content);
        var rows = AbilityRow.ReadAll(System.IO.Path.Combine(folder, "testing", "abilities"), battles.FindOwner).ToDictionary(it => it.Name);
        using Diary.StillClock clock = new();
        using World world = new(new(540, 960));
        Terms.Start(Diary.Language);
        List<string> faults = [];
        foreach (var (_, name) in _names.Index().Where(it => it.Index % Parts == part))
        {
            if (_diary.FindFault(name, Shoot(world, rows[name], battles)) is { } fault) faults.Add(fault);
            BattleScene.Clear();
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    [Fact]
    public void EachLineOfTheDiaryBelongsToAnAbility() => Assert.Empty(_diary.Names.Except(_names));

    private static List<string> Shoot(World world, AbilityRow row, TestBattleContent battles)
    {
        KalnCore.Seeds.Repeat(1);
        var view = BattleScene.Open(row.CreateBattle(battles), AbilityRow.Seed, speed: 2, autoPlay: false, tellsTurns: false);
        Assert.True(Wait(() => view.Runner?.Match.GetState()?.IsMatchRunning() == true), $"{row.Name}: the battle does not begin");
        for (var i = 0; i < BeforeFirst; i++) world.Step(Frame);
        TestBattle battle = new(view.Runner);
        var film = BattleFilm.Begin(view);
        foreach (var action in row.Test.Actions)
        {
            battle.Run(action);
            Assert.True(Wait(() =>
            {
                film.Look();
                return true;
            }), $"{row.Name}: the battle stands still");
        }
        for (var i = 0; i < AfterLast; i++)
        {
            world.Step(Frame);
            film.Look();
        }
        return film.Tell();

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
}
