using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>How a list of rewards is presented.</summary>
public enum GenericRewardStyle
{
    /// <summary>What only fills the resource bar flies into it; all else is revealed, with a summary at the end.</summary>
    Normal = 0,
    SummoningPortal = 1,
    SkipSummary = 2,
    ShowSummaryOnly = 3,

    /// <summary>Resources are revealed as well.</summary>
    ShowSequenceForAllRewards = 4,
}

// What the player has got
public partial interface IViewCommandExecutor
{
    /// <summary>The usual way to show a gain: picks flight or reveal by what it is, and goes on with what was unlocked by it.</summary>
    /// <param name="rewardsPivot">Where resources fly from; without it the middle of the screen.</param>
    void ShowGenericRewardSequence(
        List<Reward> rewards, Transform? rewardsPivot = null, GenericRewardStyle style = GenericRewardStyle.Normal, Action? onFinish = null,
        bool checkForDraftRewards = true);

    /// <inheritdoc cref="ShowGenericRewardSequence(List{Reward}, Transform?, GenericRewardStyle, Action?, bool)"/>
    /// <param name="allRewardsAnimationTriggers">Gains that the caller holds back from their counters already.</param>
    void ShowGenericRewardSequence(
        List<Reward> rewards, List<(ManualResourceAnimationTrigger? Trigger, Reward Reward)> allRewardsAnimationTriggers, Transform? rewardsPivot,
        GenericRewardStyle style = GenericRewardStyle.Normal, Action? onFinish = null, bool checkForDraftRewards = true);

    /// <inheritdoc cref="ShowGenericRewardSequence(List{Reward}, Transform?, GenericRewardStyle, Action?, bool)"/>
    void ShowGenericRewardSequence(
        List<LootReward> rewards, Transform? rewardsPivot = null, GenericRewardStyle genericRewardStyle = GenericRewardStyle.Normal, Action? onFinish = null,
        bool checkForDraftRewards = true);

    /// <summary>Reveals them without a chest, whatever they are.</summary>
    void ShowGenericRewardPopup(
        List<LootReward> rewards, GenericRewardStyle style = GenericRewardStyle.Normal, ScreenVisibilityCallbacks? screenVisibilityCallbacks = null);

    /// <inheritdoc cref="ShowGenericRewardPopup(List{LootReward}, GenericRewardStyle, ScreenVisibilityCallbacks?)"/>
    void ShowGenericRewardPopup(
        List<LootReward> rewards, List<(ManualResourceAnimationTrigger? Trigger, Reward Reward)> allRewardsAnimationTriggers,
        GenericRewardStyle style = GenericRewardStyle.Normal, ScreenVisibilityCallbacks? screenVisibilityCallbacks = null);

    /// <summary>Opens a chest whose contents are known.</summary>
    void ShowChestUnlock(ChestId chestId, List<LootReward> rewards, KalnChestScreen.Style style, ScreenVisibilityCallbacks? screenVisibilityCallbacks = null);

    /// <inheritdoc cref="ShowChestUnlock(ChestId, List{LootReward}, KalnChestScreen.Style, ScreenVisibilityCallbacks?)"/>
    /// <param name="chestTier">Counted from 0.</param>
    void ShowChestUnlock(
        ChestId chestId, int chestTier, List<LootReward> rewards, KalnChestScreen.Style style, ScreenVisibilityCallbacks? screenVisibilityCallbacks = null);

    /// <inheritdoc cref="ShowChestUnlock(ChestId, int, List{LootReward}, KalnChestScreen.Style, ScreenVisibilityCallbacks?)"/>
    void ShowChestUnlock(
        string? chestType, string chestNameLocalizationTerm, int chestTier, List<LootReward> rewards, KalnChestScreen.Style style,
        ScreenVisibilityCallbacks? screenVisibilityCallbacks = null);

    /// <summary>Opens a chest that is claimed only when the player taps it.</summary>
    void ShowChestUnlock(
        string? chestType, string chestNameLocalizationTerm, int chestTier, Func<List<LootReward>> onOpenChest, KalnChestScreen.Style style,
        ScreenVisibilityCallbacks? screenVisibilityCallbacks = null);

    /// <summary>Holds a gain back from its counter until the trigger lets it fly there.</summary>
    ManualResourceAnimationTrigger? QueueManualAnimationTriggeringOfResourceToBar(ResourceBarContentType resourceType, int amount);

    void ExecuteManualAnimationTriggeringOfResourceToBar(ResourceBarContentType resourceType, int amount, Transform source);
}
