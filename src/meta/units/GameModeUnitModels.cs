/*
 * Presents units from different game modes through the one interface IUnitModel. The abstract base
 * answers most questions by passing the unit's id, progression level and ability level to
 * IUnitProgression, and gives fixed negative answers about upgrades, items and promotions. Derived
 * classes supply the id, rank, stats, experience and levels, from server data, saved records, a
 * recording or the configuration, and override lookups that need another source. Little is cached,
 * so most values are worked out again on each call. The summon and tiered models can change their
 * id, which redirects all later lookups.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>The common part of units that belong to a game mode. They cannot be improved and show no items.</summary>
public abstract class AGameModeUnitModel(IUnitProgression unitProgression) : IUnitModel
{
    /// <summary>
    /// Derived classes should use this field and not their own constructor parameter of the same
    /// kind, which would be captured a second time.
    /// </summary>
    protected readonly IUnitProgression _unitProgression = unitProgression;

    /// <summary>
    /// Nearly all lookups below start from this id, so it must be valid before any of them is
    /// called.
    /// </summary>
    public abstract string Id { get; }
    public UnitConfigId UnitId => new(Id, isBorrowed: false);
    public string VisualId => _unitProgression.GetVisualUnitId(Id);
    public string QuestUnitId => _unitProgression.GetQuestUnitId(Id);
    /// <summary>
    /// An id for which the progression finds no properties gives the default value instead of an
    /// error.
    /// </summary>
    public virtual UnitProperties GetProperties() => _unitProgression.GetPropertiesForUnit(Id) ?? default;
    public int GetIndex() => 0;
    public abstract int GetRank();
    public virtual bool IsMaxRank() => true;
    public virtual List<PossibleReward> GetLootRewards() => [];
    public abstract UnitStats GetStats();
    public virtual UnitStats GetNextProgressionLevelStats() => default;
    public abstract UnitXp GetXp();
    /// <summary>
    /// Combines the results of other overridable methods, so a subclass that changes its stats,
    /// abilities or progression level changes its power too. Hotseat, replay, summoned and tiered
    /// units replace the whole calculation.
    /// </summary>
    public virtual int GetPower() =>
        _unitProgression.GetPowerForPvpUnit(Id, GetCurrentProgressionLevel(), GetStats(), GetProperties(), GetPrimaryAbility(), GetSecondaryAbility());
    public virtual int GetCurrentStarLevel() => _unitProgression.GetStarLevelForProgressionIndex(GetCurrentProgressionLevel(), Id);
    public abstract int GetCurrentProgressionLevel();
    /// <summary>
    /// Simply adds one, without checking for an upper end: level 5 gives 6 even if no such step
    /// exists. Callers must check the limit themselves.
    /// </summary>
    public virtual int GetNextProgressionLevel() => GetCurrentProgressionLevel() + 1;
    /// <summary>
    /// Subclasses may report another number here, but MultiplierOfStep stays tied to the
    /// progression level. The hotseat and replay models return 250 from this method and still build
    /// their ability states with MultiplierOfStep.
    /// </summary>
    public virtual int GetAbilityVariablesMultiplierPercentage() => MultiplierOfStep;
    public List<UnitUpgrade> GetUpgrades() => [];
    public Level GetUpgradeLevelRequirement(int upgradeIndex) => Level.CreateLocked();
    public int GetUpgradeStat(int upgradeIndex) => 0;
    public List<UnitItem> GetItems() => [];
    public UnitItem? GetItem(ItemSlot slot) => null;
    public ItemType GetEligibleItemCategory(ItemSlot slot) => default;
    public UnitLockedType GetLockedType() => UnitLockedType.Unlocked;
    /// <summary>
    /// Active stands for the primary ability and passive for the secondary one, hence the true and
    /// false passed to GetAbilityLevel. A null level is passed on and leaves the choice to the
    /// configuration.
    /// </summary>
    public virtual List<UnitAbility>? GetActiveAbilities() => _unitProgression.GetAbilities(Id, isActive: true, GetAbilityLevel(true));
    public virtual List<UnitAbility>? GetPassiveAbilities() => _unitProgression.GetAbilities(Id, isActive: false, GetAbilityLevel(false));
    public List<UnitAbility> GetAbilities() => this.JoinAbilities();
    public List<UnitAbility> GetSortedAbilities() => this.SortAbilities(_unitProgression);
    public virtual UnitAbility GetPrimaryAbility() => _unitProgression.GetAbility(Id, isPrimary: true, GetAbilityLevel(true));
    public virtual UnitAbility GetSecondaryAbility() => _unitProgression.GetAbility(Id, isPrimary: false, GetAbilityLevel(false));
    /// <summary>
    /// Here a null level becomes the default Level and no longer means that the configuration
    /// decides. The models that return null, for summoned and tiered units, therefore override both
    /// of these methods.
    /// </summary>
    public virtual StatefulAbilityConfiguration GetPrimaryAbilityConfig() =>
        _unitProgression.GetPrimaryAbilityConfig(Id, GetAbilityLevel(true) ?? default, GetCurrentProgressionLevel());
    public virtual StatefulAbilityConfiguration GetSecondaryAbilityConfig() =>
        _unitProgression.GetSecondaryAbilityConfig(Id, GetAbilityLevel(false) ?? default, GetCurrentProgressionLevel());
    /// <summary>
    /// Looks up by ability and state alone, without the unit's id. The exclamation mark only
    /// silences the compiler and checks nothing at run time.
    /// </summary>
    public StatefulAbilityConfiguration GetAbilityConfig(string abilityId, AbilityState abilityState) =>
        _unitProgression.GetAbilityConfig(abilityId, abilityState)!;
    public StatefulAbilityConfiguration GetTraitAbilityConfig(UnitTrait trait) => _unitProgression.GetTraitAbilityConfig(trait);
    /// <summary>
    /// The base version ignores the id and returns a configuration with a default state. Only the
    /// hotseat and tiered models override it with one that carries a level.
    /// </summary>
    public virtual StatefulAbilityConfiguration GetAbilityConfig(string abilityId) => new(default(AbilityState));
    public virtual UnitRarity? GetRarity() => _unitProgression.GetRarityForProgressionIndex(GetCurrentProgressionLevel(), Id);
    /// <summary>
    /// This answer and the similar ones below are not virtual, so no game mode can permit
    /// improvements through an override.
    /// </summary>
    public OperationRequirements CanUpgradeBeApplied(int upgradeIndex) => OperationRequirements.Invalid;
    public OperationRequirements CanAbilityBeUpgraded(bool isPrimaryAbility) => OperationRequirements.Invalid;
    public OperationRequirements CanXpBookBeConsumed(string xpBookId) => OperationRequirements.Invalid;
    public (List<ResourceAmount> Resources, List<string> Upgrades) AbilityUpgradeCosts(bool isPrimaryAbility) => ([], []);
    public virtual Level GetXpLevelToUpgradeAbility(bool isPrimaryAbility) => new(1);
    /// <summary>
    /// Null is the base answer, but the hotseat and replay models return an empty list. Callers
    /// have to cope with both.
    /// </summary>
    public virtual List<ResourceAmount>? GetUnitProgressionChangeCosts() => null;
    public virtual List<List<ResourceAmount>>? GetUnitProgressionChangeOrUnlockCosts() => null;
    public bool IsMaxedOutAtRarity(UnitRarity unitRarity) => _unitProgression.IsUnitMaxedOutAtRarity(Id, unitRarity);
    public bool IsPendingPromotion() => false;
    public bool IsPendingEvolveOrAscent() => false;
    public bool IsPendingUnlock() => false;
    public virtual bool HasTrinketSlotUnlocked() => false;
    public bool IsReleasable() => _unitProgression.IsUnitReleasable(Id);
    public bool IsMachineOfWar() => _unitProgression.IsMachineOfWar(Id);
    public bool IsParagoth() => _unitProgression.IsParagoth(Id);
    public abstract int GetLevel();

    /// <returns>Null to take the level from the configuration.</returns>
    protected abstract Level? GetAbilityLevel(bool isPrimary);

    /// <summary>
    /// Reads the progression level anew on each use, so it follows the override of the subclass.
    /// </summary>
    protected int MultiplierOfStep => _unitProgression.GetAbilityVariablesMultiplierPercentageForProgressionIndex(GetCurrentProgressionLevel(), Id);
}

/// <summary>A unit whose statistics the server has computed.</summary>
public class CalculatedStatsUnitModel : AGameModeUnitModel
{
    /// <summary>
    /// Stays null when the model is built from a null record. Id then returns null despite its
    /// non-nullable type, so such a model must not be used for lookups.
    /// </summary>
    private readonly string? _unitId;
    private readonly int _rank;
    private readonly int _progressionIndex;
    private readonly Level _activeAbilityLevel;
    private readonly Level _passiveAbilityLevel;
    private readonly UnitStats _stats;
    private readonly UnitXp _xp;
    /// <summary>
    /// The first constructor takes this from the experience, the second from the record. For a
    /// computer's unit with progression index 7 and experience level 1 the result is 7; with index
    /// 0 it falls back to the experience level. It can thus differ from the current level in GetXp.
    /// </summary>
    private readonly int _level;

    public CalculatedStatsUnitModel(
        string unitId, int rank, int progressionIndex, Level activeAbilityLevel, Level passiveAbilityLevel, UnitStats stats, UnitXp xp,
        IUnitProgression unitProgression) : base(unitProgression) =>
        (_unitId, _rank, _progressionIndex, _activeAbilityLevel, _passiveAbilityLevel, _stats, _xp, _level) =
        (unitId, rank, progressionIndex, activeAbilityLevel, passiveAbilityLevel, stats, xp, xp.CurrentLevel.GetValue());

    /// <summary>
    /// A null record leaves everything but the experience at its default: rank, progression index
    /// and level are 0 and the stats are empty.
    /// </summary>
    public CalculatedStatsUnitModel(UnitProgressionStateDto? unitDto, UnitXp xp, IUnitProgression unitProgression, bool isNpc)
        : base(unitProgression)
    {
        _xp = xp;
        if (unitDto == null) return;
        (_unitId, _rank, _progressionIndex) = (unitDto.id, unitDto.rank, unitDto.progressionIndex);
        (_activeAbilityLevel, _passiveAbilityLevel) = (unitDto.activeAbilityLevel, unitDto.passiveAbilityLevel);
        // Stats sent by the server take precedence. If there are none, the progression supplies
        // static stats for the unit, so the model has stats in both cases.
        _stats = unitDto.stats?.CreateUnitStats(unitDto.id, unitProgression) ?? unitProgression.InitStaticStats(unitDto.id, default);
        // For the computer's units, servers may send the level as the progression index.
        _level = isNpc && unitDto.progressionIndex > 0 ? unitDto.progressionIndex : unitDto.xpLevel.GetValue();
    }

    /// <summary>
    /// No copy of the record is kept: all values were read in the constructor, and later changes to
    /// the record do not show here.
    /// </summary>
    public override string Id => _unitId!;
    public override int GetRank() => _rank;
    public override UnitStats GetStats() => _stats;
    public override UnitXp GetXp() => _xp;
    public override int GetCurrentProgressionLevel() => _progressionIndex;
    public override int GetLevel() => _level;
    protected override Level? GetAbilityLevel(bool isPrimary) => isPrimary ? _activeAbilityLevel : _passiveAbilityLevel;
}

/// <summary>A unit with the highest values that a rarity allows, but without upgrades and items.</summary>
public class HotseatUnitModel : AGameModeUnitModel
{
    /// <summary>
    /// These values are computed once in the constructor and depend on each other, so the order of
    /// the assignments there matters.
    /// </summary>
    public readonly int STAR_LEVEL;
    public readonly int PROGRESSION_INDEX;
    public readonly int RANK;
    public readonly UnitRarity RARITY;
    public readonly int XP_LEVEL;
    public readonly int ABILITY_LEVEL;
    private readonly string _unitId;

    public HotseatUnitModel(string unitId, IUnitProgression unitProgression, UnitRarity rarity, int? progressionIndex = null) : base(unitProgression)
    {
        (_unitId, RARITY) = (unitId, rarity);
        // An explicit index wins over the highest one for the rarity. RARITY keeps the value that
        // was passed in and is not adjusted to that index. The star level, experience level,
        // ability level and rank below all derive from this field, so it must be set first.
        PROGRESSION_INDEX = progressionIndex ?? unitProgression.GetMaxProgressionLevelForRarity(rarity, unitId);
        STAR_LEVEL = unitProgression.GetStarLevelForProgressionIndex(PROGRESSION_INDEX, unitId);
        bool isMachine = unitProgression.IsMachineOfWar(unitId);
        // A progression step that allows only level 1 would give 0 here.
        XP_LEVEL = isMachine ? 1 : Math.Max(1, unitProgression.GetMaxXpLevelForProgressionIndex(PROGRESSION_INDEX, unitId).ToZeroBasedIndex());
        // Machines of war have their own ability limit, while their experience level is fixed at
        // 1. Other units use the experience level for abilities too, so XP_LEVEL must be assigned
        // before this line, or 0 would be read. The lower bound of 1 serves the same purpose as
        // for the experience level.
        ABILITY_LEVEL = isMachine ? Math.Max(1, unitProgression.GetMachineOfWarMaxAbilityLevel(PROGRESSION_INDEX).ToZeroBasedIndex()) : XP_LEVEL;
        RANK = unitProgression.GetMaxRankForProgressionIndex(PROGRESSION_INDEX, unitId);
    }

    public override string Id => _unitId;
    public override int GetRank() => RANK;
    /// <summary>
    /// The two empty lists are the upgrades and the items, so the stats come from rank and
    /// progression index alone.
    /// </summary>
    public override UnitStats GetStats() => _unitProgression.GetStats(_unitId, RANK, PROGRESSION_INDEX, [], []);
    /// <summary>
    /// Current and maximum level are equal, which presents the unit as having no experience left to
    /// gain.
    /// </summary>
    public override UnitXp GetXp() => new() { CurrentLevel = new(XP_LEVEL), MaxLevel = new(XP_LEVEL) };
    public override int GetPower() => 1;
    public override int GetCurrentStarLevel() => STAR_LEVEL;
    public override int GetCurrentProgressionLevel() => PROGRESSION_INDEX;
    public override int GetAbilityVariablesMultiplierPercentage() => 250;
    /// <summary>
    /// Passes a state with the level and the multiplier of the progression step. The lookup by id
    /// alone, two lines below, builds a state from the level only and does not consult the
    /// progression.
    /// </summary>
    public override StatefulAbilityConfiguration GetPrimaryAbilityConfig() => GetAbilityConfig(GetPrimaryAbility().Id!, new(ABILITY_LEVEL, MultiplierOfStep));
    public override StatefulAbilityConfiguration GetSecondaryAbilityConfig() => GetAbilityConfig(GetSecondaryAbility().Id!, new(ABILITY_LEVEL, MultiplierOfStep));
    public override StatefulAbilityConfiguration GetAbilityConfig(string abilityId) => new(new AbilityState(ABILITY_LEVEL));
    public override UnitRarity? GetRarity() => RARITY;
    public override List<ResourceAmount>? GetUnitProgressionChangeCosts() => [];
    public override List<List<ResourceAmount>>? GetUnitProgressionChangeOrUnlockCosts() => [];
    public override int GetLevel() => XP_LEVEL;
    public override string ToString() => $"HotseatUnitModel({_unitId})";
    /// <summary>
    /// Both abilities share one level, so the argument has no effect.
    /// </summary>
    protected override Level? GetAbilityLevel(bool isPrimary) => new(ABILITY_LEVEL);
}

/// <summary>A unit of an opponent, from the opponent's saved records.</summary>
public class PvpUnitModel(
    IUnitProgressData unitProgressData, Dictionary<ItemUID, IItemInstanceProgressData>? itemProgressData, IUnitProgression unitProgression,
    IItemProgression? itemProgression, IKalnLogger logger) : AGameModeUnitModel(unitProgression)
{
    /// <summary>
    /// This model reads the saved record on each call instead of copying it, so a change to the
    /// record is visible at once.
    /// </summary>
    public override string Id => unitProgressData.unitId;
    public override int GetRank() => unitProgressData.rank;

    /// <summary>
    /// Collects the equipped items that can be found and lets the progression add them to rank,
    /// progression index and upgrades. The items are looked up again on each call, so keep the
    /// result if it is needed repeatedly.
    /// </summary>
    public override UnitStats GetStats()
    {
        List<IItemModel> items = [];
        // Both the item records and the item progression are optional. If either is missing, the
        // stats are computed as if nothing were equipped, and no error is logged.
        if (itemProgressData != null && itemProgression != null)
        {
            foreach (ItemUID id in unitProgressData.items.Values)
            {
                if (itemProgressData.TryGetValue(id, out var item)) items.Add(new PvpItemModel(item, itemProgression));
                else
                {
                    // A missing item is reported and skipped, not thrown: with three equipped
                    // items of which two are found, the stats include those two and one error is
                    // logged. The message lists all equipped and available items to make the
                    // mismatch traceable.
                    logger.Log(
                        "PvpUnitModel.GetStats: cannot find item", LogLevel.Error,
                        StackDict.New("equippedItems", string.Join(", ", unitProgressData.items), "availableItems", string.Join(", ", itemProgressData)));
                }
            }
        }
        return _unitProgression.GetStats(Id, unitProgressData.rank, unitProgressData.progressionIndex, unitProgressData.upgrades, items);
    }

    /// <summary>
    /// Carries no experience data, so take the level of an opponent's unit from GetLevel, which
    /// reads the record.
    /// </summary>
    public override UnitXp GetXp() => default;
    public override int GetCurrentProgressionLevel() => unitProgressData.progressionIndex;
    public override int GetLevel() => unitProgressData.xpLevel.GetValue();
    protected override Level? GetAbilityLevel(bool isPrimary) => isPrimary ? unitProgressData.primaryAbility : unitProgressData.secondaryAbility;
}

/// <summary>A unit of a recorded battle, with the few values that the recording contains.</summary>
public class ReplayUnitModel(string unitId, IUnitProgression unitProgression, int progressionIndex, int rank) : AGameModeUnitModel(unitProgression)
{
    public override string Id => unitId;
    public override int GetRank() => rank;
    /// <summary>
    /// The recording supplies rank and progression index; upgrades and items are left empty, so
    /// these stats can be lower than those of the player's real unit.
    /// </summary>
    public override UnitStats GetStats() => _unitProgression.GetStats(unitId, rank, progressionIndex, [], []);
    public override UnitXp GetXp() => new() { CurrentLevel = new(1), MaxLevel = new(1) };
    public override int GetPower() => 1;
    public override int GetCurrentProgressionLevel() => progressionIndex;
    public override int GetAbilityVariablesMultiplierPercentage() => 250;
    /// <summary>
    /// The ability level is fixed at 1, while the multiplier still follows the recorded progression
    /// index.
    /// </summary>
    public override StatefulAbilityConfiguration GetPrimaryAbilityConfig() => GetAbilityConfig(GetPrimaryAbility().Id!, new(1, MultiplierOfStep));
    public override StatefulAbilityConfiguration GetSecondaryAbilityConfig() => GetAbilityConfig(GetSecondaryAbility().Id!, new(1, MultiplierOfStep));
    public override List<ResourceAmount>? GetUnitProgressionChangeCosts() => [];
    public override List<List<ResourceAmount>>? GetUnitProgressionChangeOrUnlockCosts() => [];
    public override int GetLevel() => 1;
    protected override Level? GetAbilityLevel(bool isPrimary) => new(1);
}

/// <summary>A unit that an ability summons.</summary>
public class SummonUnitModel(string unitId, IUnitProgression unitProgression) : AGameModeUnitModel(unitProgression)
{
    /// <summary>
    /// Can change through SetId. Since all lookups go through Id, the same object then describes
    /// another unit, and stats or abilities fetched earlier no longer match it.
    /// </summary>
    private string _id = unitId;

    public override string Id => _id;
    public void SetId(string id) => _id = id;
    public override int GetRank() => 0;
    public override bool IsMaxRank() => false;
    public override UnitStats GetStats() => _unitProgression.GetSummonStats(Id);
    /// <summary>
    /// A summon has no further step, so a preview of the next level shows the current stats.
    /// </summary>
    public override UnitStats GetNextProgressionLevelStats() => GetStats();
    public override UnitXp GetXp() => _unitProgression.GetXpForUnit(Id);
    public override int GetPower() => 0;
    public override int GetCurrentStarLevel() => 0;
    public override int GetCurrentProgressionLevel() => 0;
    public override int GetNextProgressionLevel() => 0;
    /// <summary>
    /// Replaces the lookup by progression step with a fixed 100, so the progression level of 0 is
    /// not used to find a multiplier.
    /// </summary>
    public override int GetAbilityVariablesMultiplierPercentage() => 100;
    public override StatefulAbilityConfiguration GetPrimaryAbilityConfig() => _unitProgression.GetPrimaryAbilityConfig(Id);
    public override StatefulAbilityConfiguration GetSecondaryAbilityConfig() => _unitProgression.GetSecondaryAbilityConfig(Id);
    public override UnitRarity? GetRarity() => null;
    public override Level GetXpLevelToUpgradeAbility(bool isPrimaryAbility) => Level.CreateLocked();
    public override bool HasTrinketSlotUnlocked() => true;
    public override int GetLevel() => 1;
    /// <summary>
    /// Null lets the configuration choose the level in the ability lookups inherited from the base.
    /// </summary>
    protected override Level? GetAbilityLevel(bool isPrimary) => null;
}

/// <summary>A unit of the computer at one of its levels.</summary>
public class TieredUnitModel(string unitId, UnitLevel npcLevel, UnitAffinity? affinity, IUnitProgression unitProgression) : AGameModeUnitModel(unitProgression)
{
    private string _id = unitId;

    public override string Id => _id;
    /// <summary>
    /// The level given in the constructor stays in force, so the new id must be one for which the
    /// configuration knows that level.
    /// </summary>
    public void SetId(string id) => _id = id;
    public string IdWithLevel => UnitNamingConventions.GetUnitIdWithLevel(Id, npcLevel);

    public override UnitProperties GetProperties()
    {
        UnitProperties properties = base.GetProperties();
        // An affinity passed to the constructor overrides the configured one; null keeps the
        // configured one. The other properties are left as they are.
        properties.Affinity = affinity ?? properties.Affinity;
        return properties;
    }

    public override int GetRank() => _unitProgression.GetNpcRank(Id, npcLevel);
    public override bool IsMaxRank() => false;
    public override List<PossibleReward> GetLootRewards() => _unitProgression.GetNpcLootAsRewards(Id, npcLevel);
    public override UnitStats GetStats() => _unitProgression.GetNpcStats(Id, npcLevel);
    /// <summary>
    /// Returns the current stats, although the inherited GetNextProgressionLevel still counts one
    /// step further.
    /// </summary>
    public override UnitStats GetNextProgressionLevelStats() => GetStats();
    /// <summary>
    /// Depends on the id alone and ignores the unit's tier. Use GetLevel for the level that belongs
    /// to the tier.
    /// </summary>
    public override UnitXp GetXp() => _unitProgression.GetXpForUnit(Id);
    public override int GetPower() => _unitProgression.GetPowerForNpcUnit(Id, npcLevel);
    public override int GetCurrentStarLevel() => _unitProgression.GetNpcStars(Id, npcLevel);
    public override int GetCurrentProgressionLevel() => _unitProgression.GetNpcProgressionLevel(Id, npcLevel);
    public override int GetAbilityVariablesMultiplierPercentage() => _unitProgression.GetNpcAbilityVariablesMultiplierPercentage(Id, npcLevel);
    /// <summary>
    /// From here on the ability lookups use the tier and not a separate ability level, in contrast
    /// to the versions in the base.
    /// </summary>
    public override List<UnitAbility>? GetActiveAbilities() => _unitProgression.GetNpcAbilities(Id, isActive: true, npcLevel);
    public override List<UnitAbility>? GetPassiveAbilities() => _unitProgression.GetNpcAbilities(Id, isActive: false, npcLevel);
    public override UnitAbility GetPrimaryAbility() => _unitProgression.GetNpcAbility(Id, isActive: true, npcLevel);
    public override UnitAbility GetSecondaryAbility() => _unitProgression.GetNpcAbility(Id, isActive: false, npcLevel);
    public override StatefulAbilityConfiguration GetPrimaryAbilityConfig() => _unitProgression.GetNpcActiveAbilityConfig(Id, npcLevel);
    public override StatefulAbilityConfiguration GetSecondaryAbilityConfig() => _unitProgression.GetNpcPassiveAbilityConfig(Id, npcLevel);
    public override StatefulAbilityConfiguration GetAbilityConfig(string abilityId) => _unitProgression.GetNpcAbilityConfig(abilityId, Id, npcLevel);
    public override UnitRarity? GetRarity() => _unitProgression.GetNpcRarity(Id, npcLevel);
    public override Level GetXpLevelToUpgradeAbility(bool isPrimaryAbility) => Level.CreateLocked();
    public override bool HasTrinketSlotUnlocked() => true;
    public override int GetLevel() => _unitProgression.GetNpcLevel(Id, npcLevel).GetValue();
    /// <summary>
    /// The cast prints the tier as a number and not as the name of the enum member.
    /// </summary>
    public override string ToString() => $"TieredUnitModel({Id} level: {(int)npcLevel})";
    /// <summary>
    /// All base methods that would ask for this level are overridden above, so null has no effect
    /// here. A new base method that calls it must be able to handle null.
    /// </summary>
    protected override Level? GetAbilityLevel(bool isPrimary) => null;
}
