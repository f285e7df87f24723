/*
 * Supplies hints about improvements, places to find rewards and tips after a defeat, without the
 * game's real calculations. A scene sets the public delegates or values on a double before the
 * code under test asks for them. Methods written out here pass their arguments to the matching
 * delegate and fall back to a neutral result if it is null. Members that are not written out are
 * left to the base class TestDouble.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Shows a green dot for each improvement, unless a scene gives its own answer.</summary>
[Refuses("GetForAllUnitUpgrades GetForAllUnitAbilities GetForSeasonalEventQuests GetForManuallyFinishingBattlePass GetForGuildWarTargetEditButton "
    + "GetForCampaignEventExtremisCampaign")]
public class TestImprovementCalculator : TestDouble<IImprovementCalculator>
{
    /// <summary>
    /// One value shared by all instances; it is only the starting value of the fields below, so a
    /// scene can replace a field without touching other doubles.
    /// </summary>
    private static readonly ImprovementState _green = ImprovementState.Green(1);

    /// <summary>
    /// Null means that the scene has no answer. The delegates are looked up at each call, so a
    /// scene can swap them while a screen is shown.
    /// </summary>
    public Func<string, ImprovementState>? _GetUnitState, _GetForUnitEvolve, _GetUpgradeState;
    public Func<string, int, ImprovementState>? _GetUnitUpgradeState;
    public Func<string, ItemSlot, ImprovementState>? _GetUnitItemState;
    public Func<string, bool, ImprovementState>? _GetUnitAbilityState;
    public Func<ItemConfigId, Level, bool, ImprovementState>? _GetForItemState;
    public Func<string, IItemModel, ImprovementState>? _GetForReplacementItem;
    public Func<ImprovementState>? _GetForQuests, _GetForSocial, _GetForChat, _GetForHomeTab, _GetForPowerLevelUp, _GetForBattleTab, _GetForWavesGameModeButton, _GetForCampaignGameModeButton,
        _GetForGuildBossGameModeButton;
    public Func<bool>? _HasPendingQuestRewards;
    public ImprovementState _GetForEquippedItem = _green, _GetForInbox = _green, _GetForTreasureBeachGameModeButton = _green, _GetForHeroReleaseEventGameModeButton = _green,
        _GetForLegendaryEventGameModeButton = _green, _GetForLegendaryEventScreen = _green, _GetForLegendaryEventChest = _green, _GetForLegendaryEventScreenRefillTokens = _green,
        _GetForLegendaryEventScreenRefillTokensWithAds = _green, _GetForLegendaryEventScreenRefillTokensForFree = _green, _GetForLinearHeroEventGameModeButton = _green, _GetForCampaign = _green;

    /// <summary>
    /// Without a delegate the result is the default ImprovementState, not the green one; the same
    /// holds for the methods below.
    /// </summary>
    public ImprovementState GetForUnit(string unitId) => _GetUnitState?.Invoke(unitId) ?? default;
    /// <summary>
    /// This overload consults no delegate, so setting _GetUnitState changes only the one with a
    /// single argument.
    /// </summary>
    public ImprovementState GetForUnit(string upgradeId, string unitId) => default;
    public ImprovementState GetForUnitUpgrade(string unitId, int upgradeIndex) => _GetUnitUpgradeState?.Invoke(unitId, upgradeIndex) ?? default;
    public ImprovementState GetForUnitItem(string unitId, ItemSlot itemSlot) => _GetUnitItemState?.Invoke(unitId, itemSlot) ?? default;
    public ImprovementState GetForUnitAbility(string unitId, bool isActiveAbility) => _GetUnitAbilityState?.Invoke(unitId, isActiveAbility) ?? default;
    public ImprovementState GetForUpgrade(string upgradeId) => _GetUpgradeState?.Invoke(upgradeId) ?? default;
    public ImprovementState GetForItem(ItemConfigId itemConfigId, Level itemLevel, bool isInInventory) => _GetForItemState?.Invoke(itemConfigId, itemLevel, isInInventory) ?? default;

    public ImprovementState GetForQuests(out bool hasPendingRewards)
    {
        // The flag and the returned state come from separate delegates, so a scene that wants both
        // must set both; comparing with true turns a missing delegate into false.
        hasPendingRewards = _HasPendingQuestRewards?.Invoke() == true;
        return _GetForQuests?.Invoke() ?? default;
    }
}

[Refuses(RefusesAttribute.All)]
public class TestWhereToFindUtil : TestDouble<IWhereToFindUtil>
{
    /// <summary>
    /// Takes both arguments as one tuple, so a scene can use it as a key, for instance in a
    /// dictionary lookup.
    /// </summary>
    public Func<(string RewardId, ResourceCategory? Category), List<CampaignBattleRewardLocation>>? _GetLocationsForRewardId;

    public void UpdateConfig() { }
    public void PostUpdateConfig() { }
    /// <summary>
    /// Throws so that a screen which starts this work itself fails at once, while the two
    /// configuration calls above may be made freely.
    /// </summary>
    public void BuildRewardLocationCache() => throw new InvalidOperationException("Don't build the reward cache from UI!");
    /// <summary>
    /// Gives a new empty list when no delegate is set, so callers need no null check.
    /// </summary>
    public List<CampaignBattleRewardLocation> GetLocationsForRewardId(string rewardId, ResourceCategory? resourceCategory) => _GetLocationsForRewardId?.Invoke((rewardId, resourceCategory)) ?? [];
}

public class TestDefeatTipsUtil : TestDouble<IDefeatTipsUtil>;
