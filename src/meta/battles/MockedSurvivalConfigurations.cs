/*
 * Builds survival battles from waves that are written out in code. GetMockedConfigs passes each
 * wave through Wave, which turns short texts into lists: "2 vharrNpc4Warrior:12" becomes two
 * entries of vharrNpc4Warrior:12, and "Reinforcement Bomb" becomes powupReinforcement and
 * powupBomb. GetBattleSetConfigDto puts the waves of one config on a board, and GetEndlessConfig
 * joins a battle set with the player's units into a config that yields battle after battle.
 * GetSurvivalConfigDTO supplies the values of the event and derives its scores from the first
 * config. Nothing is cached, so a change to one result doesn't reach the next.
 */
using KalnBattle;

namespace KalnMeta;

/// <summary>
/// The waves stand in rising order of their rounds, with gaps between the rounds.
/// GetBattleSetConfigDto finds a config by its place in the list and not by its Id, so a config
/// that is inserted or moved shifts the indexes that callers use.
/// </summary>
public sealed record MockedSurvivalConfig(string Id, List<BattleSetWaveConfigDto> WaveConfigs);

/// <summary>Survival battles for developers that need no event.</summary>
public static class MockedSurvivalConfigurations
{
    /// <summary>
    /// Bosses score exactly this, and it caps the score of all other units.
    /// </summary>
    private const int MostForKill = 150;
    /// <summary>
    /// Written in the format that Wave parses: a number, one space and an id, with a comma and a
    /// space between groups. The text ends without a separator, so waves that add to it must begin
    /// their part with ", ". A group whose first word isn't a number makes int.Parse throw.
    /// </summary>
    private const string OneOfEachGrukk = "1 grukksNpc1Zibb:1, 1 grukksNpc2GrukkBoy:1, 1 grukksNpc3Bomber:1, 1 grukksNpc7Dovoz:1";

    /// <summary>
    /// Gives survival_01 to survival_06. The zero is part of the text and not padding, so a tenth
    /// board would come out as survival_010.
    /// </summary>
    public static readonly IReadOnlyList<string> SURVIVAL_BOARDS = [.. Enumerable.Range(1, 6).Select(number => $"survival_0{number}")];

    /// <returns>New objects at each call.</returns>
    public static List<MockedSurvivalConfig> GetMockedConfigs() =>
    [
        new("Kessarok2",
        [
            Wave(1, "9 vharrNpc1Vrikkel:6", "HeroSpawn_OlbrechtPraeto Reinforcement"),
            Wave(4, "3 vharrNpc1Vrikkel:7, 5 vharrNpc2GnawerSwarm:7", "HeroSpawn_SwordChampion ReinforcementShield", Rarity.Uncommon),
            Wave(6, "4 vharrNpc1Vrikkel:9, 3 vharrNpc2GnawerSwarm:9", "Reinforcement Health"),
            Wave(8, "3 vharrNpc1Vrikkel:11, 3 vharrNpc2GnawerSwarm:11, 1 vharrNpc4Warrior:10", "Reinforcement MeleeHits", Rarity.Rare),
            Wave(10, "5 vharrNpc1Vrikkel:14, 2 vharrNpc4Warrior:12", "HeroSpawn_Sevrinus Bomb"),
            Wave(12, "5 vharrNpc2GnawerSwarm:16, 2 vharrNpc4Warrior:14", "Reinforcement Armor", Rarity.Epic),
            Wave(14, "4 vharrNpc1Vrikkel:18, 3 vharrNpc4Warrior:16", "ReactivateAbility Healing"),
            Wave(16, "4 vharrNpc1Vrikkel:20, 4 vharrNpc2GnawerSwarm:20, 2 vharrNpc4Warrior:18", "Reinforcement Damage"),
            Wave(18, "4 vharrNpc2GnawerSwarm:22, 4 vharrNpc4Warrior:20", "ReinforcementShield Hits", Rarity.Legendary),
            Wave(20, "6 vharrNpc1Vrikkel:24, 4 vharrNpc4Warrior:22", "Resurrect"),
            Wave(22, "1 vharrBossVanthrask:3, 4 vharrNpc1Vrikkel:27, 4 vharrNpc2GnawerSwarm:27", "Healing"),
            Wave(24, "2 vharrBossVanthrask:4, 2 vharrBossVanthrask:3, 3 vharrNpc4Warrior:29, 3 vharrNpc1Vrikkel:28"),
            Wave(26, "12 vharrNpc4Warrior:30"),
        ]),
        new("Winter_2024",
        [
            Wave(1, "6 grukksNpc1Zibb:10, 1 grukksNpc7Dovoz:6", "Reinforcement Bomb"),
            Wave(3, "6 grukksNpc1Zibb:11, 1 grukksNpc2GrukkBoy:8", "HeroSpawn_Sevrinus"),
            Wave(6, "4 grukksNpc1Zibb:12, 3 grukksNpc2GrukkBoy:10", "Reinforcement ReinforcementShield", Rarity.Uncommon),
            Wave(8, "3 grukksNpc1Zibb:14, 4 grukksNpc2GrukkBoy:12", "Health MeleeHits"),
            Wave(10, "4 grukksNpc2GrukkBoy:14, 2 grukksNpc7Dovoz:12", "Reinforcement Armor", Rarity.Rare),
            Wave(12, "6 grukksNpc1Zibb:18, 2 grukksNpc7Dovoz:14", "ReactivateAbility Bomb"),
            Wave(14, "5 grukksNpc2GrukkBoy:18, 2 grukksNpc7Dovoz:16", "Reinforcement Damage", Rarity.Epic),
            Wave(16, "5 grukksNpc1Zibb:20, 4 grukksNpc2GrukkBoy:20", "Healing Hits"),
            Wave(18, $"{OneOfEachGrukk}, 1 grukksNpc2GrukkBoy:24", "Reinforcement"),
            Wave(20, $"{OneOfEachGrukk}, 2 grukksNpc2GrukkBoy:25", "Resurrect", Rarity.Legendary),
            Wave(22, $"{OneOfEachGrukk}, 3 grukksNpc2GrukkBoy:26", "Reinforcement"),
            Wave(24, $"{OneOfEachGrukk}, 2 grukksNpc7Dovoz:27", "ReinforcementShield"),
            Wave(26, $"{OneOfEachGrukk}, 3 grukksNpc7Dovoz:28", "Healing"),
            Wave(28, $"{OneOfEachGrukk}, 4 grukksNpc7Dovoz:29"),
            Wave(30, "12 grukksNpc2GrukkBoy:30"),
        ]),
        new("Spring_2025",
        [
            Wave(1, "5 ferrantNpc1Vanguard:5, 2 skorrNpc1Warrior:5", "Reinforcement Health"),
            Wave(4, "5 ferrantNpc1Vanguard:7, 2 ferrantNpc2Ferrocant:6", "HeroSpawn_SwordChampion Bomb"),
            Wave(6, "5 skorrNpc1Warrior:8, 1 ferrantNpc3Voltacant:8", "Reinforcement ReinforcementShield", Rarity.Uncommon),
            Wave(8, "4 ferrantNpc1Vanguard:10, 3 ferrantNpc2Ferrocant:10", "MeleeHits Armor"),
            Wave(10, "3 skorrNpc1Warrior:12, 3 ferrantNpc3Voltacant:12", "Reinforcement Healing", Rarity.Rare),
            Wave(12, "6 ferrantNpc1Vanguard:15, 2 ferrantNpc2Ferrocant:14", "HeroSpawn_OlbrechtPraeto"),
            Wave(14, "4 skorrNpc1Warrior:17, 4 ferrantNpc3Voltacant:16", "Reinforcement Damage", Rarity.Epic),
            Wave(16, "5 ferrantNpc2Ferrocant:19, 3 ferrantNpc1Vanguard:20", "ReactivateAbility Hits"),
            Wave(18, "6 skorrNpc1Warrior:21, 2 ferrantNpc3Voltacant:20", "Reinforcement"),
            Wave(20, "1 ferrantBossMarshallCE:4, 4 ferrantNpc1Vanguard:23", "Resurrect", Rarity.Legendary),
            Wave(22, "4 ferrantNpc2Ferrocant:24, 4 ferrantNpc3Voltacant:24", "Reinforcement"),
            Wave(24, "1 ferrantBossHestovar:4, 5 skorrNpc1Warrior:25", "Healing"),
            Wave(26, "1 ferrantBossMarshallCE:6, 1 ferrantBossHestovar:6, 4 ferrantNpc1Vanguard:27", "ReinforcementShield"),
            Wave(28, "2 ferrantBossHestovar:7, 5 ferrantNpc2Ferrocant:28"),
            Wave(31, "12 ferrantNpc1Vanguard:30"),
        ]),
    ];

    /// <summary>
    /// Valid indexes for GetBattleSetConfigDto run from 0 to one less than this, so 0 to 2 with
    /// three configs. The configs are built in full just to be counted.
    /// </summary>
    public static int GetNumMockedConfigs() => GetMockedConfigs().Count;

    /// <param name="index">One of <see cref="GetMockedConfigs"/>.</param>
    public static BattleSetConfigDto GetBattleSetConfigDto(string boardId, int index) =>
        new() { boardId = boardId, power = 100, tier = 1, battleNr = 0, disallowedFactions = [], Objectives = [], waves = GetMockedConfigs()[index].WaveConfigs };

    /// <summary>
    /// Each rarity above Common gets a milestone, since Common is where the player starts. The kill
    /// scores cover the units in the waves of the config at index 0. Their ids include the level,
    /// so one kind of unit has an entry for each level it appears at. Distinct is needed because an
    /// army repeats its ids and ToDictionary throws on a repeated key.
    /// </summary>
    public static SurvivalEventModuleData.SurvivalConfigDto GetSurvivalConfigDTO() => new()
    {
        featuredHeroId = "sarmaMarrec", startRarity = Rarity.Common, battleSetId = "survival_vq2", battleTutorialId = "tut_seasonal_event_battle_vq2",
        battleTutorialRandomIds = [.. Enumerable.Range(1, 5).Select(number => $"dlg_eVq2SrvRandom{number}")], postBattleTutorialId = "tut_seasonal_event_meta_post_battle_vq2",
        bronzeMedalReward = "xp_seasonal:40", silverMedalReward = "xp_seasonal:40", goldMedalReward = "xp_seasonal:40", platinumMedalReward = "xp_seasonal:40",
        bronzeMedalWave = 3, silverMedalWave = 6, goldMedalWave = 8, platinumMedalWave = 8, statBoostPct = 4, statBoostAffectedStats = [new("hp"), new("dmg")],
        rarityCapMilestones = Enum.GetValues<Rarity>().Where(rarity => rarity > Rarity.Common).ToDictionary(rarity => rarity, _ => "xp_seasonal:15"),
        scorePerKill = GetMockedConfigs()[0].WaveConfigs.SelectMany(wave => wave.army!).Distinct().ToDictionary(id => id, GetScore), pctOfMaxScoreToShowIfNoHighScore = 25, scorePerTurnSkipped = 100,
    };

    /// <param name="units">The units that the player may bring.</param>
    public static EndlessSurvivalBattleConfig GetEndlessConfig(
        OrderedDictionary<IUnitModel, AutoBattleUnitPickPattern> units, BattleSetConfigDto battleSetConfig, IUnitProgression unitProgression)
    {
        OrderedDictionary<string, IUnitModel> player = [], available = [];
        // Add throws if two of the player's units share an id, whereas the indexer used for the
        // available units lets the last one win.
        foreach (IUnitModel unit in units.Keys) player.Add(unit.Id, unit);
        // The result must be disposed, so it is read to its end inside this block and only the new
        // models are kept.
        using (var all = unitProgression.GetAllUnits())
        {
            foreach (IUnitModel unit in all)
            {
                // NPCs and summons are left out, as they are not units to choose from. The others
                // are wrapped at one fixed rarity, whatever the player owns.
                if (!unitProgression.IsNpcConfig(unit.Id) && !unitProgression.IsSummon(unit.Id)) available[unit.Id] = new HotseatUnitModel(unit.Id, unitProgression, UnitRarity.Rare);
            }
        }
        OrderedDictionary<Rarity, OrderedDictionary<string, IUnitModel>> atAllRarities = [];
        foreach (Rarity rarity in Enum.GetValues<Rarity>())
        {
            // The new dictionary is stored first and then filled through this second reference to
            // it.
            OrderedDictionary<string, IUnitModel> capped = atAllRarities[rarity] = [];
            // The player's units come first and TryAdd keeps the first entry, so a unit that the
            // player brings wins over the available one with the same id. The key stays the plain
            // id at each rarity; only the model is told to include the rarity in its own.
            foreach (var (id, unit) in player.Concat(available)) capped.TryAdd(id, new UnitModelCappedAtProgressionIndex(unitProgression, unit, rarity, includeRarityInUnitId: true));
        }
        return new(units, player, available, atAllRarities, battleSetConfig);
    }

    /// <param name="army">The enemies as "number id", separated by commas.</param>
    /// <param name="powerUps">Power-ups that appear when all enemies of the wave are dead.</param>
    /// <param name="upgrade">The rarity to which the player's units then rise.</param>
    private static BattleSetWaveConfigDto Wave(int round, string army, string powerUps = "", Rarity? upgrade = null) => new()
    {
        round = round, army = [.. army.Split(", ").Select(group => group.Split(' ')).SelectMany(group => Enumerable.Repeat(group[1], int.Parse(group[0])))],
        armyAfterCompletion = [.. powerUps.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(name => "powup" + name)], rarityUpgradeOnCompletion = upgrade,
    };

    private static int GetScore(string id)
    {
        // The level counts for all units but bosses. At level 6 an ordinary unit gives 9 + 42 / 5
        // = 17, as the division drops the remainder; multiplying first keeps more of the level
        // than 7 * (6 / 5) would. A Warrior at level 29 gives 62 + 87 = 149, and at level 30 the
        // sum of 152 is cut to 150.
        int level = (int)UnitNamingConventions.GetLevelFromUnitId(id);
        return id.Contains("Boss") ? MostForKill : Math.Min(MostForKill, id.Contains("Warrior") ? 62 + 3 * level : 9 + 7 * level / 5);
    }
}
