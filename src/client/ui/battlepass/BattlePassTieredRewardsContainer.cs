/*
 * Lays out the pass as columns with heads and a scrolling list of tiers, and turns the pass model
 * into the data of the rows. Create builds the fixed parts, and Show must follow to size the
 * columns, work out a status for each reward and fill the list. ScrollToFirstUnclaimedReward
 * relies on the tier count that Show leaves behind. GetRewardStatus decides what the rows draw and
 * what a tap on them does. After a claim, a row calls Refresh on the shared data, which is the
 * action the caller gave to Show.
 */
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;
using RewardStatus = KalnClient.BattlePassTieredRewardWidgetData.RewardStatus;
using TrackType = KalnClient.ClaimBattlePassRewardCommand.ClaimBattlePassTrackType;

namespace KalnClient;

/// <summary>The tiers of a pass: a row for each tier, with the rewards of all lanes side by side.</summary>
public sealed class BattlePassTieredRewardsContainer : AScreenWithDisabledState
{
    /// <summary>
    /// The space left of FirstLane belongs to the tier number and the arrow. The rows use both
    /// values as well, so a change here moves columns and rewards together.
    /// </summary>
    internal const float FirstLane = 124, LaneGap = 12;
    private const float HeadHeight = 62;
    /// <summary>
    /// The order must match the values of TrackType and the array in Show, because the index alone
    /// links name, column, sign and rewards.
    /// </summary>
    private static readonly (string Name, string Color)[] _lanes = [("UI/BattlePass_Lane_Normal", "muted"), ("UI/BattlePass_Lane_Premium", "gold"), ("UI/BattlePass_Lane_ExtraPremium", "violet")];

    private readonly Image[] _signs = new Image[3];
    private readonly RectTransform[] _columns = new RectTransform[3];
    private LongList<BattlePassTieredRewardWidget, BattlePassTieredRewardWidgetData> _tiers = null!;
    private ScrollRect _scroll = null!;
    private int _tierCount;
    private SceneObject _getPremiumFlyoutSource = null!;

    /// <param name="getPremiumFlyoutSource">The button that sells the other lanes.</param>
    public static BattlePassTieredRewardsContainer Create(IWidgetOwner owner, MenuSystems menus, EngineObject parent, SceneObject getPremiumFlyoutSource)
    {
        var place = Stack(parent, 0);
        var it = place.SceneObject.Add<BattlePassTieredRewardsContainer>();
        it.Init(menus);
        (it._getPremiumFlyoutSource, it.GuiId) = (getPremiumFlyoutSource, GuiId.BattlePassScreen_Main);
        place.GetOrAddComponent<LayoutElement>().FlexibleHeight = 1;
        for (var i = 0; i < _lanes.Length; i++)
        {
            var column = Shape.New<RectTransform>(_lanes[i].Name, "", place).Stretch();
            // The columns are backgrounds behind the heads and the list, so the stack must not
            // give them a slot of their own. Anchored to the left edge at full height, they take
            // their sides from the offsets set in Show.
            column.SceneObject.Add<LayoutElement>().Ignore = true;
            (column.AnchorMin, column.AnchorMax) = (Vector2.Zero, new(0, 1));
            Shade("up", $"{_lanes[i].Color}/{(i == 0 ? 16 : 34)}", column);
            var head = At(Row(column, 8), Align.UpperCenter, 0, -6, 0, HeadHeight - 10);
            (head.RectTransform.AnchorMin, head.RectTransform.AnchorMax) = (new(0, 1), Vector2.One);
            head.ChildAlignment = Align.MiddleCenter;
            it._signs[i] = Sign("lock", "text", head, 36);
            Text(_lanes[i].Name, "heading", head).In(i == 0 ? "text" : $"{_lanes[i].Color}+30");
            it._columns[i] = column;
        }
        // An empty spacer that keeps the list below the heads. The heads sit in the columns, which
        // the layout ignores, and so take up no room themselves.
        Shape.New<RectTransform>("Heads", "", place).Size(10, HeadHeight);
        var list = Scroll(place, PageLayout.Width, 0);
        it._scroll = list.GetInParents<ScrollRect>(true)!;
        it.ElementsToHideWhenScreenIsDisabled = [it._scroll.SceneObject];
        it._tiers = new(owner, menus, list, PageLayout.Width, BattlePassTieredRewardWidget.Height, 0);
        return it;
    }

    /// <param name="refresh">Called after a reward was claimed.</param>
    public void Show(IBattlePassModel model, Action refresh)
    {
        var (hasPremium, hasExtraPremium, last) = (model.HasUnlockedPremium(), model.HasUnlockedExtraPremium(), model.GetLastCompletedTierLevel());
        (IReadOnlyList<ITieredProgressRewardModel?> Rewards, bool IsUnlocked)[] all =
            [(model.GetNormalTieredProgressRewardModels(), true), (model.GetPremiumTieredProgressRewardModels(), hasPremium), (model.GetExtraPremiumTieredProgressRewardModels(), hasExtraPremium)];
        // The lanes that have rewards share the whole width.
        var width = (PageLayout.Width - FirstLane) / all.Count(lane => lane.Rewards.Count > 0);
        // If the page were 1000 wide with two filled lanes, each would get (1000 - 124) / 2 = 438.
        // Lane 0 then runs from 124 to 550 and lane 1 from 562 to 988. The place follows from the
        // lane's index, not from how many lanes before it are visible.
        for (var i = 0; i < all.Length; i++)
        {
            _columns[i].SceneObject.SetActive(all[i].Rewards.Count > 0);
            (_columns[i].OffsetMin, _columns[i].OffsetMax) = (new(FirstLane + i * width, 0), new(FirstLane + (i + 1) * width - LaneGap, 0));
            (_signs[i].Sprite, _signs[i].Color) = (Theme.Icon(all[i].IsUnlocked ? "check" : "lock"), Theme.Color(all[i].IsUnlocked ? "green+15" : "text"));
        }
        // Each Show makes a new object, so IsClaiming starts as false and no arrow is left over
        // from earlier data.
        BattlePassTieredRewardWidgetSharedData shared = new() { Refresh = refresh, LaneWidth = width, GetPremiumFlyoutSource = _getPremiumFlyoutSource };
        // One lane may have more tiers than the others.
        _tierCount = all.Max(lane => lane.Rewards.Count);
        // Here tier counts from 0 and Level from 1. If the last completed level is 3, levels 1 to
        // 3 are completed, 3 is also the last one and 4 is neither. A lane with fewer tiers yields
        // null, so Rewards keeps one entry per lane.
        List<BattlePassTieredRewardWidgetData> tiers = [.. Enumerable.Range(0, _tierCount).Select(tier => new BattlePassTieredRewardWidgetData(
            (Level)(tier + 1), tier + 1 == last.GetValue(), tier < last.GetValue(),
            [.. all.Select((lane, i) => lane.Rewards.ElementAtOrDefault(tier) is { } reward ? new BattlePassReward((TrackType)i, reward, GetRewardStatus(reward, (TrackType)i, lane.IsUnlocked)) : null)], shared))];
        // This needs the finished statuses, so it comes after the rows' data, which sees it
        // through the shared object. It must come before the list is shown, because the rows read
        // it then. Rewards that wait for an earlier one don't count.
        shared.Next = tiers.Find(tier => Array.Exists(tier.Rewards, reward => reward?.Status == RewardStatus.Collectable))?.Level;
        _tiers.Show(tiers);
    }

    public void ScrollToFirstUnclaimedReward(IBattlePassModel model)
    {
        // Turns a level into a row index that is never below 0: level 4 gives row 3, and level 0
        // gives row 0.
        _scroll.ScrollVerticallyToPositionAnimated(_tierCount, Math.Max(0, model.GetFirstUnclaimedTierLevel().GetValue() - 1));
    }

    /// <summary>For an endless tier, each round counts separately.</summary>
    internal static RewardStatus GetRewardStatus(ITieredProgressRewardModel reward, TrackType track, bool isUnlocked)
    {
        // The order of the checks decides which reason the player sees.
        var isEndless = reward.IsEndless();
        // An endless reward never becomes Collected, as another round can follow.
        if (!isEndless && reward.IsClaimed()) return RewardStatus.Collected;
        // The lane comes before progress, so an unbought lane is reported as locked even if the
        // tier isn't reached yet. Show passes the free lane as unlocked, so only the paid ones get
        // here.
        if (!isUnlocked) return track == TrackType.Premium ? RewardStatus.NotCollectableBecauseLaneLocked : RewardStatus.NotCollectableBecauseExtraPremiumNotBought;
        // With 2 rounds pending, an endless reward goes on to the last check. With 0 it lacks
        // progress.
        if (isEndless ? reward.GetPendingEndlessAmount() == 0 : !reward.HasRequiredProgress()) return RewardStatus.NotCollectableBecauseOfProgress;
        return reward.PreviousRewardNeedsToBeClaimed() ? RewardStatus.NotCollectableBecausePreviousRewardNotCollected : RewardStatus.Collectable;
    }
}

/// <summary>
/// Status is worked out when the container's Show runs and doesn't follow the model, so a claim
/// shows up only after a refresh.
/// </summary>
public sealed record BattlePassReward(TrackType Track, ITieredProgressRewardModel Model, RewardStatus Status);

/// <param name="Rewards">The reward of each lane; null where the tier has none.</param>
public sealed record BattlePassTieredRewardWidgetData(Level Level, bool IsLastCompletedTier, bool IsCompleted, BattlePassReward?[] Rewards, BattlePassTieredRewardWidgetSharedData SharedData)
{
    public enum RewardStatus
    {
        None = 0,
        NotCollectableBecauseOfProgress = 1,
        NotCollectableBecauseLaneLocked = 2,
        NotCollectableBecauseExtraPremiumNotBought = 3,
        NotCollectableBecausePreviousRewardNotCollected = 4,
        Collectable = 5,
        /// <summary>
        /// Endless rewards don't reach this value, so a tier that has one never counts as
        /// IsAllClaimed. An empty lane doesn't stand in the way.
        /// </summary>
        Collected = 6,
    }

    /// <summary>Whether nothing is left to collect in any lane.</summary>
    public bool IsAllClaimed => Array.TrueForAll(Rewards, reward => reward is not { Status: not RewardStatus.Collected });
}

/// <summary>The data that all rows of the list share.</summary>
public sealed class BattlePassTieredRewardWidgetSharedData
{
    /// <summary>Whether a reward is being claimed. Only one can be at a time.</summary>
    public bool IsClaiming { get; set; }

    /// <summary>The first tier with a reward that can be collected now.</summary>
    public Level? Next { get; set; }
    public required Action Refresh { get; init; }
    /// <summary>
    /// The width includes the gap after the lane, so the visible column is narrower by LaneGap.
    /// </summary>
    public required float LaneWidth { get; init; }
    public required SceneObject GetPremiumFlyoutSource { get; init; }
}
