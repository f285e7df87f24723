/*
 * Builds units, upgrades, items, rewards, quests, shop products and treasure beach tiers for
 * scenes. Most of it starts with Some, which picks one entry of a list: the smaller draws return
 * ids from GameConfig, and GetUnit, GetUpgrade and GetItem turn ids into doubles filled from the
 * same configuration. The configuration therefore has to be loaded before a draw. Draws of whole
 * units, and of factions and affinities, read _unitProgression.AllUnits instead, so the roster has
 * to be filled first. Results change from call to call; a scene that needs fixed values passes its
 * own ids and sets _upgradeAmounts.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

// Made-up content for scenes, drawn at random from the real one
public abstract partial class BaseTest
{
    private const string AnyText = "ThisIsATest";
    /// <summary>
    /// The limits named Most can be reached: Rng.Range leaves out its upper bound, so the draws add
    /// 1 to it. MostLevels is also the maximum level of each item, and MostTaskProgress is also
    /// handed to each quest task as a fixed value.
    /// </summary>
    private const int MostOfUpgrade = 887, MostOfItem = 19, MostStars = 5, MostLevels = 7, MostTaskProgress = 5, Emblems = 6, Leagues = 10, BattlesOfTier = 4, WavesOfBattle = 4, EnemiesOfWave = 3;

    /// <summary>
    /// Kinds that SomeRandomReward may draw. The switch there turns a kind without an arm of its
    /// own into a drop table, so a kind added here needs an arm as well.
    /// </summary>
    private static readonly RewardType[] _rewardTypes = [RewardType.Resource, RewardType.Item, RewardType.Upgrade, RewardType.Hero, RewardType.DropTable];
    private static readonly QuestTaskType[] _taskTypes = [QuestTaskType.UseAbility, QuestTaskType.ApplyUpgrades, QuestTaskType.HealHealth, QuestTaskType.WinCampaignBattles];
    private static readonly string[] _tasks = ["DealDamage_description", "RaidBattles_description", "SlayEnemiesWithRangedAttacks_description", "HealHealth_description"],
        _questIcons = ["ui_icon_quest_hero_mirel_vindrel", "ui_icon_quest_apply_upgrade", "ui_icon_quest_ability_use", "ui_icon_quest_win_campaign"],
        _quests = ["intro_vindrel_03", "intro_upgrades_01", "intro_use_abilities_01", "intro_win_battles_01"];

    /// <summary>The amounts of the player's upgrades, for scenes that set them.</summary>
    protected internal readonly Dictionary<string, int> _upgradeAmounts = [];

    /// <summary>Returns a unit. A unit without any configuration only has its name.</summary>
    /// <param name="additional">The configuration for a unit that the content does not know.</param>
    public static TestUnitModel GetUnit(string unitId, UnitConfiguration? additional = null)
    {
        var it = TestUnitModel.CreateSpecificUnit(unitId);
        AbilityState ability = new(1);
        // An enemy entry wins over the additional configuration, which counts when the id is
        // neither an enemy nor in the lineup. An id that is both enemy and lineup unit gets its
        // properties and rarity overwritten further down.
        if (GameConfig.units.npc.TryGetValue(unitId, out var enemy)) (it._Properties, it._GetRarity) = (PropertiesOf(enemy), enemy.BaseRarity);
        else if (additional != null && !GameConfig.units.lineup.ContainsKey(unitId)) (ability, it._IsMachineOfWar) = (new(additional.ActiveAbilityLevel), () => additional.Traits.Contains(UnitTrait.MachineOfWar));
        // Set before the early return, so enemies and unknown units can answer for their abilities
        // too. An ability id that the content does not know gives null.
        it._GetAbilityConfig = id => GameConfig.units.abilities.GetValueOrDefault(id)?.ToAbilityConfiguration(ability);
        if (!GameConfig.units.lineup.TryGetValue(unitId, out var unit)) return it;
        var stats = unit.stats;
        it._Stats = new()
        {
            Health = stats.Health, Damage = stats.Damage, Armor = stats.Armor, CritChance = stats.CritChance, CritDamage = stats.CritDamage, BlockChance = stats.BlockChance, BlockDamage = stats.BlockDamage,
            DamageType = unit.DamageType, ArmorType = unit.ArmorType, Range = unit.Range, Movement = unit.Movement,
        };
        it._Properties = PropertiesOf(unit);
        it._ActiveAbility = new() { Id = unit.PrimaryAbility, Level = new(1), IsActive = true, IsPrimary = true };
        // Active when the unit has two or more active abilities. With a null list the comparison
        // is false, which makes the ability passive.
        it._PassiveAbility = new() { Id = unit.SecondaryAbility, Level = new(1), IsActive = unit.activeAbilities?.Count > 1 };
        it._Index = GameConfig.units.sorting?.IndexOf(unitId) ?? -1;
        it._CanXpBookBeConsumed = OperationRequirements.Ready;
        it._CurrentProgressionLevel = stats.ProgressionIndex;
        // An index past Legendary stays Legendary and a negative one becomes 0.
        // TestUnitProgression instead stops at the last value of the enum.
        it._GetRarity = (UnitRarity)Math.Clamp(stats.ProgressionIndex, 0, (int)UnitRarity.Legendary);
        it._IsMachineOfWar = () => unit.traits?.Contains(UnitTrait.MachineOfWar) == true;
        return it;
    }

    private static UnitProperties PropertiesOf(BaseUnitConfigDto unit) => new() { FactionId = unit.FactionId, Affinity = unit.GetAffinity(), Class = unit.Class, Traits = unit.traits };

    public TestUpgradeModel GetUpgrade(string upgradeId)
    {
        var upgrade = GameConfig.upgrades[upgradeId];
        // An amount set by the scene wins, 0 included. A drawn amount is not stored, so a second
        // call for the same id may give another number.
        var amount = _upgradeAmounts.TryGetValue(upgradeId, out var known) ? known : Rng.Range(1, MostOfUpgrade + 1);
        return TestDouble.New<TestUpgradeModel>(it =>
        {
            (it.Id, it.Amount, it.GoldNeeded, it.ItemStat, it.Rarity) = (upgradeId, amount, upgrade.gold, upgrade.statType, Enum.Parse<UpgradeRarity>(upgrade.rarity!, ignoreCase: true));
            // Upgrades without a recipe keep null here rather than an empty list, and the next
            // line reads that null as not craftable.
            it.Ingredients = upgrade.crafting?.ConvertAll(part => new UpgradeIngredient(part.id, part.amount));
            (it.Craftable, it._HasEnoughAmount) = (it.Ingredients != null, part => amount >= part.Amount);
        });
    }

    public static TestItemModel GetItem(ItemConfigId configId, AItemId itemId) => TestDouble.New<TestItemModel>(it =>
    {
        // The level is taken from an ItemInventoryId. Other ids, such as the instance ids of
        // GetRandomItems, give level 1 of 7.
        var item = GameConfig.items[configId];
        (it.ItemId, it.ConfigId, it.Amount, it._StarLevel) = (itemId, configId, Rng.Range(1, MostOfItem + 1), Rng.Range(1, MostStars + 1));
        (it._Level, it._MaxLevel, it._Rarity, it._ItemType) = ((itemId as ItemInventoryId)?.Level ?? new(1), new(MostLevels), item.rarity, item.itemType);
        (it._StatsAsDictionary, it._NextLevelStatsAsDictionary) = (new() { [UnitStats.DamageStat] = 9, [UnitStats.HealthStat] = 12 }, new() { [UnitStats.DamageStat] = 13, [UnitStats.HealthStat] = 18 });
        (it._Stats, it._CanUpgrade, it._DustGainedWhenBurned, it._DustUpgradeCost) = (UnitDynamicStats.FromDictionary(it._StatsAsDictionary), OperationRequirements.Ready, 10, 200);
    });

    public List<IUpgradeModel> GetRandomUpgrades(int count) => [.. Enumerable.Range(0, count).Select(_ => GetUpgrade(SomeRandomUpgradeId()).Object)];
    /// <summary>
    /// Numbers the instances from 0, and GetRandomEquippedItems does the same, so the two fit
    /// together: with a count of 5, items 0, 2 and 4 of this list are equipped.
    /// </summary>
    public static List<IItemModel> GetRandomItems(int count) => [.. Enumerable.Range(0, count).Select(i => GetItem(SomeRandomItemId(), new ItemInstanceId(new(i))).Object)];

    /// <summary>Returns items, of which every second one is equipped.</summary>
    public static HashSet<AItemId> GetRandomEquippedItems(int count) => [.. Enumerable.Range(0, count).Where(i => i % 2 == 0).Select(i => new ItemInstanceId(new(i)))];

    /// <summary>
    /// May return fewer items than asked, since Distinct drops repeated inventory ids. A type that
    /// no draw hit has no key in the result, so look it up with TryGetValue.
    /// </summary>
    public static Dictionary<ItemType, List<IItemModel>> GetRandomItemsByType(int count) => Enumerable.Range(0, count).Select(_ => new ItemInventoryId(SomeRandomItemId(), new(Rng.Range(1, MostLevels + 1)))).Distinct()
        .GroupBy(id => GameConfig.items[id.ConfigId].itemType).ToDictionary(kind => kind.Key, kind => kind.Select(id => GetItem(id.ConfigId, id).Object).ToList());

    public static Dictionary<ItemType, List<IItemModel>> GetRandomItemsByCategory(int count) => GetRandomItemsByType(count);
    public static PvpLeagueDto GetPvpLeagueConfigData(int _) => new() { leagueVisualId = SomeRandomLeagueVisualId() };
    public static string GetChestLocaKey(string chestType) => GameConfig.loot.chests.Values.SelectMany(it => it).FirstOrDefault(it => it.type == chestType)?.locaKey ?? "";

    /// <summary>
    /// The amount is the position of the draw: A, B, A, C gives A 0, B 1 and C 3. So the first id
    /// has amount 0, and the result may hold fewer ids than asked.
    /// </summary>
    public static Dictionary<string, int> GetRandomLaurels(int count) => DrawAmounts(count, SomeRandomUnitId);
    public static Dictionary<string, int> GetRandomGrandAlliances(int count) => DrawAmounts(count, SomeRandomGrandAllianceId);
    public Dictionary<string, int> GetRandomFactionCoins(int count) => DrawAmounts(count, SomeRandomFactionId);
    public Dictionary<string, int> GetRandomAffinityCoins(int count) => DrawAmounts(count, SomeRandomAffinityString);

    /// <summary>Returns random ids with amounts. An id that is drawn twice keeps its first amount.</summary>
    private static Dictionary<string, int> DrawAmounts(int count, Func<string> draw) =>
        Enumerable.Range(0, count).Select(i => (Id: draw(), Amount: i)).DistinctBy(it => it.Id).ToDictionary(it => it.Id, it => it.Amount);

    public static ItemConfigId SomeRandomItemId() => Some([.. GameConfig.items.Keys]);
    public static string SomeRandomUpgradeId() => Some([.. GameConfig.upgrades.Keys]);
    public static string SomeRandomUnitId() => Some(GameConfig.globalValues.supportedUnits);
    public static string SomeRandomNpcUnitId() => Some([.. GameConfig.units.npc.Keys]);
    public static string SomeRandomGrandAllianceId() => Some(GrandAlliance.GrandAlliances);
    /// <summary>
    /// Goes through a drawn hero, so factions with many heroes in the roster come up more often.
    /// </summary>
    public string SomeRandomFactionId() => SomeRandomUnit().GetProperties().FactionId!;
    public UnitAffinity SomeRandomAffinity() => SomeRandomUnit().GetProperties().Affinity;
    public string SomeRandomAffinityString() => SomeRandomAffinity().ToConfigString();
    public static string SomeRandXpBookId() => Some(GameConfig.consumables.xpBooks).id;
    public static ResourceType SomeRandomResourceType() => Some(Enum.GetValues<ResourceType>());
    public static Rarity SomeRandomRarity() => Some(Enum.GetValues<Rarity>());
    /// <summary>
    /// Leagues count from 0 and emblems from 1: league_0 to league_9, but emblem_1 to emblem_6.
    /// </summary>
    public static string SomeRandomLeagueVisualId() => $"league_{Rng.Range(0, Leagues)}";
    public static string SomeRandomGuildEmblemId() => $"emblem_{Rng.Range(1, Emblems + 1)}";
    public static string SomeRandomEnemyName() => Some(TestPvpProgression.Names);
    public static AvatarData SomeRandomAvatar() => new(Some(GameConfig.avatars).avatarId, Some(KalnVisuals.GetAllFrameIds()));
    /// <summary>
    /// Takes entries in which each chest has a type, because SomeChest uses the type of the first
    /// one as a picture.
    /// </summary>
    public string SomeRandomChestIdWithValidChestType() => Some([.. GameConfig.loot.chests.Where(it => it.Value.TrueForAll(chest => !string.IsNullOrEmpty(chest.type))).Select(it => it.Key)]);
    public static string? SomeRandomChestType() => Some([.. GameConfig.loot.chests.Values.SelectMany(it => it).Select(it => it.type).Distinct()]);
    public string SomeRandomRewardStringOrChestId() => Rng.Range(0, 2) == 0 ? SomeRandomChestIdWithValidChestType() : Some([.. GameConfig.loot.dropTables.Keys]);

    /// <summary>Returns a guild's boss. Bosses with many battles are drawn more often.</summary>
    public static string SomeRandomBossUnitId() => UnitNamingConventions.GetUnitIdWithoutLevel(Some([.. Content.Global.guildBoss!.guildBossSeasonDataConfigsGDTO!.Values
        .SelectMany(season => season.tiers!).SelectMany(tier => tier.sets!).SelectMany(set => set.encounters!).Select(it => it.unitId)]));

    /// <summary>Returns random units, or fewer if there are not enough.</summary>
    public List<IUnitModel> SomeRandomUnits(int count) => Draw(count, areMachines: false);
    public List<IUnitModel> SomeRandomMachineOfWarUnits(int count) => Draw(count, areMachines: true);
    /// <summary>
    /// Throws when AllUnits holds no hero, because the draw then returns an empty list. The faction
    /// and affinity draws depend on this too.
    /// </summary>
    public IUnitModel SomeRandomUnit() => SomeRandomUnits(1)[0];
    /// <summary>
    /// Sorts by a random key and takes the front, so no entry is drawn twice: asking for 5 out of 3
    /// gives those 3 in random order.
    /// </summary>
    private List<IUnitModel> Draw(int count, bool areMachines) => [.. _unitProgression.AllUnits.Where(it => it.IsMachineOfWar() == areMachines).OrderBy(_ => Rng.Value()).Take(count)];

    /// <returns>Null if all kinds of rewards are excluded.</returns>
    public static Reward? SomeRandomReward(params IEnumerable<RewardType> excluded) => _rewardTypes.Except(excluded).ToArray() is not { Length: > 0 } left ? null : Some(left) switch
    {
        RewardType.Resource => Reward.ForResource(ResourceType.gems, 40), RewardType.Upgrade => Reward.ForUpgrade(SomeRandomUpgradeId(), 1), RewardType.Item => Reward.ForItem(SomeRandomItemId(), 1),
        RewardType.Hero => Reward.ForHero(SomeRandomUnitId()), _ => Reward.ForDropTable(Some([.. GameConfig.loot.dropTables.Keys]), 1),
    };

    public static List<Reward> SomeRandomRewards(int count) => [.. Enumerable.Range(0, count).Select(_ => SomeRandomReward()!)];
    public static PossibleReward SomeRandomPossibleReward() => new() { Reward = SomeRandomReward() };
    public static List<PossibleReward> SomeRandomPossibleRewards(int count) => SomeRandomRewards(count).ConvertAll(it => new PossibleReward { Reward = it });
    public static List<RewardDto> SomeRandomPossibleRewardDtos(int count) => SomeRandomRewards(count).ConvertAll(it => it.ToRewardDto());
    public static List<LootReward> SomeRandomLootRewards(int count) => SomeRandomPossibleRewards(count).ConvertAll(it => new LootReward { Reward = it.Reward, Source = it.Source });
    /// <summary>
    /// The pattern matches whatever the value is; it names the reward so that id and amount come
    /// from one and the same draw.
    /// </summary>
    public static string SomeRandomRewardString() => SomeRandomReward() is var it ? $"{it!.Id}:{it.Amount}" : "";
    public static List<PossibleRewardString> SomeRandomRewardStrings(int count) => [.. Enumerable.Range(0, count).Select(_ => new PossibleRewardString(SomeRandomRewardString()))];

    /// <summary>
    /// A negative amount gives no quests, as Enumerable.Range would throw for it. The number of
    /// tasks has no such guard and must be 0 or more.
    /// </summary>
    public static List<IQuestModel> SomeRandomQuests(int amount, int amountOfTasks) => [.. Enumerable.Range(0, Math.Max(0, amount)).Select(_ => TestDouble.New<TestQuestModel>(it =>
    {
        it._Tasks = [.. Enumerable.Range(0, amountOfTasks).Select(_ => new QuestTask(Rng.Range(1, MostTaskProgress + 1), MostTaskProgress, Some(_tasks), Some(_taskTypes), null, null))];
        (it._Rewards, it._VisualId, it._QuestName) = (SomeRandomPossibleRewards(3), Some(_questIcons), new(Some(_quests)));
    }).Object)];

    public MerchantShopProduct SomeRandomMerchantShopProduct() => Some(CreateMerchantProducts());

    /// <summary>Returns a product of each kind: with a visible reward, or with a name and a picture of its own.</summary>
    protected List<MerchantShopProduct> CreateMerchantProducts()
    {
        // The item, the upgrade and the resource come without a name or picture of their own. The
        // books then cover the combinations: neither, one of them, both, and a chest picture with
        // and without a name.
        return
        [
            Sell(Reward.ForItem(SomeRandomItemId(), 1)), Sell(Reward.ForUpgrade(SomeRandomUpgradeId(), 1), ResourceType.gems, 1200), Sell(Reward.ForResource(ResourceCategory.Laurel, SomeRandomUnitId(), 45), ResourceType.gold, 432),
            Sell(Book()), Sell(Book(), name: AnyText), Sell(Book(), picture: Some(Art.ThingArt.Names)), Sell(Book(), name: AnyText, picture: Some(Art.ThingArt.Names)),
            Sell(Book(), picture: SomeChest(), isChest: true), Sell(Book(), name: AnyText, picture: SomeChest(), isChest: true),
        ];

        static Reward Book() => Reward.ForXpBook(SomeRandXpBookId(), 1);

        // Each product gets a fresh id, so two products with the same content stay distinct. A
        // null name or picture means that the product has none of its own, and the cost is 0 gems
        // unless stated.
        static MerchantShopProduct Sell(Reward reward, ResourceType costType = ResourceType.gems, int costAmount = 0, string? name = null, string? picture = null, bool isChest = false) => new()
        {
            productId = new($"{Guid.NewGuid()}"), reward = reward, costType = costType, costAmount = costAmount, localizationKey = name, icon = picture,
            iconType = isChest ? ProductIconType.chestSprite : ProductIconType.productSprite,
        };
    }

    public ChestShopProduct SomeRandomChestShopProduct() =>
        new() { icon = SomeChest(), iconType = ProductIconType.chestSprite, costType = ResourceType.gems, costAmount = 40, localizationKey = AnyText };

    private string? SomeChest() => GameConfig.loot.chests[SomeRandomChestIdWithValidChestType()][0].type;

    public static OfferProduct SomeHeroOffer(string offerVisualId)
    {
        // Drawn once and kept, since the offer's id and its first reward have to name the same
        // hero.
        var hero = SomeRandomUnitId();
        return new()
        {
            offerConfigId = new($"offer_heroUnlock_{hero}_001"), offerProductId = new($"{Guid.NewGuid()}"), visualId = offerVisualId, rewards = [new($"hero_{hero}"), .. SomeRandomRewardStrings(5)],
        };
    }

    /// <summary>
    /// Each tier holds 4 battles of 4 waves with up to 3 enemies, so one tier can bring 48 enemies,
    /// and the draws grow with the count.
    /// </summary>
    public List<ITreasureBeachTierModel> CreateSomeRandomTreasureWaveTiers(int count) =>
        [.. Enumerable.Range(0, count).Select(i => new TreasureBeachTierModel(i, StatusAt(i), null, CreateSomeRandomTreasureWaveBattles(BattlesOfTier)))];

    /// <summary>
    /// Damage fits the status: battle 0 is completed with 100 of 100 health gone, battle 1 is open
    /// with 60, and the locked ones have 0.
    /// </summary>
    public List<ITreasureBeachBattleModel> CreateSomeRandomTreasureWaveBattles(int count) => [.. Enumerable.Range(0, count).Select(i => new TreasureBeachBattleModel(
        i, TierIndex: 0, TrackIndex: 0, StatusAt(i), CreateSomeRandomTreasureWaves(WavesOfBattle), Turns: 2 * i, Health: 100, DamageDealt: i switch { 0 => 100, 1 => 60, _ => 0 }, SomeRandomGrandAllianceId()))];

    /// <summary>
    /// Enemies are drawn from the heroes of AllUnits. Two waves may share a unit, and a roster of
    /// fewer than 3 heroes makes the waves smaller.
    /// </summary>
    public List<ITreasureBeachWaveModel> CreateSomeRandomTreasureWaves(int count) =>
        [.. Enumerable.Range(0, count).Select(i => new TreasureBeachWaveModel(2 * i, SomeRandomUnits(EnemiesOfWave).ConvertAll(unit => new TreasureBeachEnemyModel(unit.Id, unit))))];

    /// <summary>Returns the status of a tier: the first is completed, the second is open, the others are locked.</summary>
    private static TreasureBeachStatus StatusAt(int index) => index switch { 0 => TreasureBeachStatus.Completed, 1 => TreasureBeachStatus.Open, _ => TreasureBeachStatus.Locked };

    /// <summary>
    /// The upper bound is excluded, so the highest index drawn is Count - 1. An empty list has no
    /// entry to return and throws, so callers make sure that there is one.
    /// </summary>
    protected static T Some<T>(IReadOnlyList<T> all) => all[Rng.Range(0, all.Count)];
}
