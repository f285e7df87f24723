using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>Battles of the content: the campaigns', with heroes as if a player owned them, and others between any units on any board.</summary>
public sealed class ContentBattles(GameContent content)
{
    private const int MirrorOpensAfter = 12, SummonsAfter = 2;

    /// <summary>How fast heroes get upgrades: one for each of the first victories, later one for several. Players who win all stars, as elite campaigns demand, have had time for some more.</summary>
    private const int QuickUpgrades = 21, VictoriesOfLaterUpgrade = 8, UpgradesBesideStars = 8;

    /// <summary>
    /// Units with these traits are left out of random battles. The impervious, for example, can only be hurt by critical hits, and a battle against a side without any would not end.
    /// </summary>
    private static readonly UnitTrait[] _notForAnyBattle =
        [UnitTrait.Steppable, UnitTrait.Object, UnitTrait.MachineOfWar, UnitTrait.Boss, UnitTrait.NonAttacking, UnitTrait.Impervious];

    /// <summary>The battles of all permanent campaigns; those of the first campaign come first.</summary>
    public IReadOnlyList<CampaignConfigDto> Campaign { get; } = [.. content.Config.battles.campaigns.InOrder.SelectMany(it => it.Campaign.battles)];

    /// <summary>The ids of heroes and enemies who can fight alone.</summary>
    public IReadOnlyList<string> Fighters => field ??=
    [
        .. content.Config.units.lineup.Select(unit => (unit.Key, Value: (BaseUnitConfigDto)unit.Value))
            .Concat(content.Config.units.npc.Select(unit => (unit.Key, Value: (BaseUnitConfigDto)unit.Value)))
            .Where(unit => unit.Value.Movement > 0 && unit.Value.weapons is { Count: > 0 } && !_notForAnyBattle.Intersect(unit.Value.traits ?? []).Any())
            .Select(unit => unit.Key),
    ];

    /// <summary>The ids of boards on which two players can fight.</summary>
    public IReadOnlyList<string> Boards => field ??= [.. content.Boards.Where(board => board.SpawnPointSets.Count > 0).Select(board => board.Id)];

    /// <summary>The hero from the first summon. Any of several may come, so the one in the middle by power is taken.</summary>
    private string? Summoned => field ??= content.Config.loot.dropTables.GetValueOrDefault("portal")?.hardcodedDrops is [var first, ..]
        && content.Config.loot.dropTables[first].rewards.Select(entry => entry.reward).Where(reward => reward.StartsWith("hero_", StringComparison.Ordinal)).Select(reward => reward[5..])
            .OrderBy(new ContentPower(content).OfHero).ToList() is { Count: > 0 } heroes ? heroes[heroes.Count / 2] : null;

    /// <summary>A battle between two players.</summary>
    /// <param name="boardId">One of <see cref="Boards"/>.</param>
    /// <param name="first">The first side: ids of <see cref="Fighters"/>, each with ":" and a level if it is not 1, and perhaps a machine of war.</param>
    /// <param name="second">The second side in the same form. The computer leads it.</param>
    /// <param name="player">Whether a person or the computer leads the first side.</param>
    public BattleConfiguration CreateBattle(string boardId, IReadOnlyList<string> first, IReadOnlyList<string> second, PlayerType player = PlayerType.AI)
    {
        var (units, builder) = Create(first.Concat(second));
        // On a boss's board the first set of places leaves room for the boss, so the second one is used.
        var spawnPointsSet = content.Boards.Find(board => board.Id == boardId)?.IsBossBoard == true ? 1 : 0;
        var (own, ownMachine) = Split(first);
        var (others, machine) = Split(second);
        return builder.GetPvpLevelConfig("battle", boardId, spawnPointsSet, others, machine, (id, _) => Get(id), ownMachine == null ? 0 : BattleConfigBuilder.HotseatAmmo, null, own, ownMachine, player, PlayerType.AI);

        (List<IUnitModel> Units, IUnitModel? Machine) Split(IReadOnlyList<string> ids)
        {
            var all = ids.Select(Get).ToList();
            return (all.FindAll(it => !it.IsMachineOfWar()), all.Find(it => it.IsMachineOfWar()));
        }

        // A hero's level belongs to the owner, so it is not part of the id.
        IUnitModel Get(string id) => units.GetUnitOfAnyKind(IsHero(id) ? UnitNamingConventions.GetUnitIdWithoutLevel(id) : id);
    }

    /// <summary>A campaign's battle.</summary>
    /// <param name="number">The battle's place in <see cref="Campaign"/>, counted from 1.</param>
    /// <param name="heroes">The ids of the heroes, each with ":" and a level if it is not 1.</param>
    /// <param name="player">Whether a person or the computer leads the heroes.</param>
    /// <param name="upgrades">How many upgrades each hero has got.</param>
    public BattleConfiguration CreateCampaignBattle(int number, IEnumerable<string> heroes, PlayerType player = PlayerType.Human, int upgrades = 0)
    {
        UnitProgression units = Create(heroes, upgrades).Units;
        return CreateCampaignBattle(number, units, units.GetUnlockedUnitsAndMachines(), player);
    }

    /// <summary>The heroes whom players bring to a battle after winning all earlier ones, the strongest first, with the upgrades and levels that they have by then.</summary>
    /// <returns>The heroes, their upgrades, and the power of as many as the battle has room for.</returns>
    public (List<string> Heroes, int Upgrades, int Power) GetExpectedHeroes(int number)
    {
        var campaigns = content.Config.battles.campaigns;
        var first = campaigns[CampaignType.Standard][0].battles;
        var standard = campaigns[CampaignType.Standard].SelectMany(campaign => campaign.battles).ToList();
        var battle = Campaign[number - 1];
        // Elite campaigns open when their campaign has been won, and the other side's campaign with its first hero.
        var type = campaigns.First(entry => entry.Value.Exists(campaign => campaign.battles.Contains(battle))).Key;
        var campaign = campaigns[type].Find(campaign => campaign.battles.Contains(battle))!;
        var opener = campaign.unlockConditions?.completedCampaigns.Find(it => it.campaignType == CampaignType.Standard) is { } completed
            ? campaigns.GetCampaign(completed.campaignType, completed.campaignId)!.battles : first;
        var won = type switch { CampaignType.Standard => standard.IndexOf(battle), CampaignType.Mirror => MirrorOpensAfter + campaign.battles.IndexOf(battle), _ => standard.IndexOf(opener[^1]) + 1 };
        var upgrades = Math.Max(0, Math.Min(won, QuickUpgrades) - 1) + Math.Max(0, won - QuickUpgrades) / VictoriesOfLaterUpgrade + (type.IsElite() ? UpgradesBesideStars : 0);
        var requirements = content.Config.units.upgradeSlots.xpLevelRequirements;
        var level = upgrades == 0 ? 1 : (int)requirements[Math.Min((upgrades - 1) / 6, requirements.Count - 1)][(upgrades - 1) % 6];
        var heroes = content.Config.globalValues.initialGameState.initialHeroes
            .Concat(standard.Take(won).Select(before => before.loot?.star1).Where(reward => reward?.StartsWith("hero_") == true).Select(reward => reward![5..])).Select(hero => $"{hero}:{level}").ToList();
        if (won >= SummonsAfter && Summoned is { } summoned) heroes.Add($"{summoned}:{level}");
        var units = Create(heroes, upgrades).Units;
        var byPower = heroes.Select(hero => (Hero: hero, Power: units.GetPowerForUnit(UnitNamingConventions.GetUnitIdWithoutLevel(hero)))).OrderByDescending(hero => hero.Power).ToList();
        return (byPower.ConvertAll(hero => hero.Hero), upgrades, byPower.Take(battle.spawnpoints).Sum(hero => hero.Power));
    }

    /// <summary>Makes a campaign battle in which the player has yet to place some of the heroes.</summary>
    /// <inheritdoc cref="CreateCampaignBattle(int, IEnumerable{string}, PlayerType, int)"/>
    public (BattleConfiguration Battle, IUnitProgression Heroes, int EnemyPower) CreateCampaignBattleToDeploy(int number, IEnumerable<string> heroes, int upgrades = 0)
    {
        UnitProgression units = Create(heroes, upgrades).Units;
        var (battle, enemyPower) = CreateCampaignBattleToDeploy(number, units);
        return (battle, units, enemyPower);
    }

    /// <inheritdoc cref="CreateCampaignBattleToDeploy(int, IEnumerable{string}, int)"/>
    /// <param name="units">The player's units.</param>
    public (BattleConfiguration Battle, int EnemyPower) CreateCampaignBattleToDeploy(int number, IUnitProgression units)
    {
        BattleConfiguration battle = CreateCampaignBattle(number, units, units.GetUnlockedUnits(), PlayerType.Human);
        battle.PredefinedUnits.RemoveAll(entry => battle.Player.Players[entry.Id].PlayerType == PlayerType.Human);
        return (battle, CampaignBattleInfo.GetEnemyPower(Campaign[number - 1], units));
    }

    /// <summary>The enemies' power as players see it before a battle.</summary>
    /// <param name="number">The battle, counted from 1.</param>
    public int GetEnemyPower(int number) => CampaignBattleInfo.GetEnemyPower(Campaign[number - 1], CreateUnitProgression(content, new UnitProgressionData()));

    /// <summary>A campaign's battle with the heroes of a player.</summary>
    /// <param name="number">The battle's place in <see cref="Campaign"/>, counted from 1.</param>
    /// <param name="units">All units of the player.</param>
    /// <param name="lineup">The heroes who fight.</param>
    /// <param name="player">Whether a person or the computer leads them.</param>
    public BattleConfiguration CreateCampaignBattle(int number, IUnitProgression units, List<IUnitModel> lineup, PlayerType player) =>
        CreateBuilder(units).GetCampaignLevelConfig(Campaign[number - 1], id => units.GetUnitOfAnyKind(id), null, lineup, player);

    /// <summary>Whether the player chooses the heroes of a battle; the first battles have fixed ones.</summary>
    public bool IsDeploymentUnlocked(int number) => number > content.Config.globalValues.unitDeploymentUnlockRequirements["CampaignLevel"];

    /// <summary>The units of a player who has nothing else: no events, items or server.</summary>
    /// <param name="player">The rest of the player's state, needed only for the costs of units.</param>
    public static UnitProgression CreateUnitProgression(GameContent content, IUnitProgressionData owned, IPlayerFeatures? player = null) => new(
        owned, player ?? Placeholder.Of<IPlayerFeatures>(), content.Config.units, null, content.Config.units.damageProfiles, content.Config.globalValues, MetaServices.Quiet,
        new StatsFormula(content.Config, new ItemStatsFormula(content.Config)), new BremPowerFormula(content.Config.units));

    /// <summary>Makes units and a builder for a player who owns the heroes in the list.</summary>
    private (UnitProgression Units, BattleConfigBuilder Builder) Create(IEnumerable<string> unitIds, int upgrades = 0)
    {
        UnitProgressionData owned = new();
        foreach (string hero in unitIds.Where(IsHero).Distinct())
        {
            Add(owned, UnitNamingConventions.GetUnitIdWithoutLevel(hero), (int)UnitNamingConventions.GetLevelFromUnitId(hero), upgrades);
        }
        UnitProgression units = CreateUnitProgression(content, owned);
        return (units, CreateBuilder(units));
    }

    private BattleConfigBuilder CreateBuilder(IUnitProgression units) => new(
        units, new(content.Config, content.Tiles), new NullLogger(),
        id => content.Boards.Find(board => board.Id == id) ?? throw new ArgumentException($"there is no board '{id}'"));

    private bool IsHero(string unitId) =>
        !content.Config.units.npc.ContainsKey(UnitNamingConventions.GetUnitIdWithoutLevel(unitId)) && !content.Config.units.summons.ContainsKey(unitId);

    /// <summary>Adds a hero at the first step that allows the level. The abilities have the same level or, with upgrades, the one that fits the rank.</summary>
    private void Add(UnitProgressionData owned, string hero, int level, int upgrades)
    {
        UnitsConfigDto units = content.Config.units;
        if (!units.lineup.TryGetValue(hero, out var config)) throw new ArgumentException($"there is no hero '{hero}'");
        List<HeroProgressionStepDto> steps = UnitConfigUtil.GetHeroProgressionStepsConfig(units, UnitConfigUtil.IsMachineOfWar(units, hero));
        int step = steps.FindIndex(step => step.maxXpLevel.GetValue() >= level);
        Level ability = new(upgrades == 0 ? level : 1 + upgrades / 6);
        owned.AddUnit(hero).Initialize(
            hero, Math.Max(config.stats.ProgressionIndex, step < 0 ? steps.Count - 1 : step), null, level < 2 ? 0 : units.xpLevels[Math.Min(level - 2, units.xpLevels.Count - 1)],
            new(level), upgrades / 6, ability, ability, [.. Enumerable.Range(0, upgrades % 6)], null);
    }
}
