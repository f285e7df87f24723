using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>How rewards are presented.</summary>
public enum GenericRewardStyle
{
    /// <summary>Resources fly to their counters. Everything else is revealed one by one, with a summary at the end.</summary>
    Normal = 0,
    SummoningPortal = 1,
    SkipSummary = 2,
    ShowSummaryOnly = 3,

    /// <summary>Resources are revealed one by one as well.</summary>
    ShowSequenceForAllRewards = 4,
}

// Showing rewards
public partial interface IViewCommandExecutor
{
    /// <summary>Shows rewards in the usual way: resources fly to their counters, others are revealed. After that it shows what they have unlocked.</summary>
    /// <param name="rewardsPivot">The place from which resources fly; null for the middle of the screen.</param>
    void ShowGenericRewardSequence(
        List<Reward> rewards, Transform? rewardsPivot = null, GenericRewardStyle style = GenericRewardStyle.Normal, Action? onFinish = null,
        bool checkForDraftRewards = true);

    /// <inheritdoc cref="ShowGenericRewardSequence(List{Reward}, Transform?, GenericRewardStyle, Action?, bool)"/>
    /// <param name="allRewardsAnimationTriggers">The triggers of gains that the caller already leaves out of their counters.</param>
    void ShowGenericRewardSequence(
        List<Reward> rewards, List<(ManualResourceAnimationTrigger? Trigger, Reward Reward)> allRewardsAnimationTriggers, Transform? rewardsPivot,
        GenericRewardStyle style = GenericRewardStyle.Normal, Action? onFinish = null, bool checkForDraftRewards = true);

    /// <inheritdoc cref="ShowGenericRewardSequence(List{Reward}, Transform?, GenericRewardStyle, Action?, bool)"/>
    void ShowGenericRewardSequence(
        List<LootReward> rewards, Transform? rewardsPivot = null, GenericRewardStyle genericRewardStyle = GenericRewardStyle.Normal, Action? onFinish = null,
        bool checkForDraftRewards = true);

    /// <summary>Gives what the player has read on a control where it stands. A page of its own only reveals what nobody could know.</summary>
    /// <param name="announced">What the control has told.</param>
    /// <param name="source">The control; null when it is gone.</param>
    /// <param name="onTaken">Called when the page can be filled again: while something covers it, or at once.</param>
    /// <param name="goOn">Called when nothing covers the page any more.</param>
    void GiveInPlace(List<LootReward> rewards, IReadOnlyList<PossibleReward> announced, RectTransform? source, Action onTaken, Action goOn);

    /// <summary>Reveals the rewards without a chest, including resources.</summary>
    void ShowGenericRewardPopup(
        List<LootReward> rewards, GenericRewardStyle style = GenericRewardStyle.Normal, ScreenVisibilityCallbacks? screenVisibilityCallbacks = null);

    /// <inheritdoc cref="ShowGenericRewardPopup(List{LootReward}, GenericRewardStyle, ScreenVisibilityCallbacks?)"/>
    void ShowGenericRewardPopup(
        List<LootReward> rewards, List<(ManualResourceAnimationTrigger? Trigger, Reward Reward)> allRewardsAnimationTriggers,
        GenericRewardStyle style = GenericRewardStyle.Normal, ScreenVisibilityCallbacks? screenVisibilityCallbacks = null);

    /// <summary>Opens a chest with known rewards.</summary>
    void ShowChestUnlock(ChestId chestId, List<LootReward> rewards, KalnChestScreen.Style style, ScreenVisibilityCallbacks? screenVisibilityCallbacks = null);

    /// <inheritdoc cref="ShowChestUnlock(ChestId, List{LootReward}, KalnChestScreen.Style, ScreenVisibilityCallbacks?)"/>
    /// <param name="chestTier">The tier of the chest, counted from 0.</param>
    void ShowChestUnlock(
        ChestId chestId, int chestTier, List<LootReward> rewards, KalnChestScreen.Style style, ScreenVisibilityCallbacks? screenVisibilityCallbacks = null);

    /// <inheritdoc cref="ShowChestUnlock(ChestId, int, List{LootReward}, KalnChestScreen.Style, ScreenVisibilityCallbacks?)"/>
    void ShowChestUnlock(
        string? chestType, string chestNameLocalizationTerm, int chestTier, List<LootReward> rewards, KalnChestScreen.Style style,
        ScreenVisibilityCallbacks? screenVisibilityCallbacks = null);

    /// <summary>Opens a chest whose rewards are only claimed when the player taps it.</summary>
    void ShowChestUnlock(
        string? chestType, string chestNameLocalizationTerm, int chestTier, Func<List<LootReward>> onOpenChest, KalnChestScreen.Style style,
        ScreenVisibilityCallbacks? screenVisibilityCallbacks = null);

    /// <summary>Leaves a gain out of its counter until the returned trigger lets it fly there.</summary>
    ManualResourceAnimationTrigger? QueueManualAnimationTriggeringOfResourceToBar(ResourceBarContentType resourceType, int amount);

    void ExecuteManualAnimationTriggeringOfResourceToBar(ResourceBarContentType resourceType, int amount, Transform source);
}
