/*
 * Draws one row of the pass list: the tier's number, its piece of the progress bar and up to three
 * rewards side by side. Build makes the parts, and Show then fills them from a data record, so the
 * same widget can be shown again for another tier. Taps on a chest or a reward widget meet in
 * HandleOnTapped, which picks a message, a claim or a look at the contents by the reward's status.
 * Rows hold a common shared data object, through which a claim in one row blocks taps in the
 * others and then refreshes the list.
 */
using Art;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;
using RewardStatus = KalnClient.BattlePassTieredRewardWidgetData.RewardStatus;
using TrackType = KalnClient.ClaimBattlePassRewardCommand.ClaimBattlePassTrackType;

namespace KalnClient;

/// <summary>A tier of a pass with the reward of each lane.</summary>
public sealed class BattlePassTieredRewardWidget : PoolableWidget, IWidgetWithData<BattlePassTieredRewardWidgetData>
{
    /// <summary>
    /// The container gives this to its list as the row height. The bar pieces in Build are 8
    /// taller, so that they reach into the neighbouring rows and the bar looks unbroken.
    /// </summary>
    internal const float Height = 176;
    private const float RewardSize = 144, GlowSize = 260;

    /// <summary>
    /// The index is the lane's TrackType value and its place in data.Rewards, so that array needs
    /// an entry for each lane, even if it is null.
    /// </summary>
    private readonly Lane[] _lanes = new Lane[3];
    private BattlePassTieredRewardWidgetData _data = null!;
    private Image _plate = null!, _fill = null!, _glow = null!, _lastGlow = null!;
    private TextLabel _number = null!;
    private SceneObject _arrow = null!, _allClaimed = null!, _highlight = null!;

    public void Show(BattlePassTieredRewardWidgetData data)
    {
        _data = data;
        // The last completed tier also has IsCompleted set, so it must be tested first. Otherwise
        // its own plate would never show.
        _plate.Style(data.IsLastCompletedTier ? "plate.next" : data.IsCompleted ? "plate.won" : "plate.dark");
        _fill.SceneObject.SetActive(data.IsCompleted);
        // Next is null when nothing can be collected now. The comparison is then false and no row
        // has an arrow.
        _arrow.SetActive(data.SharedData.Next == data.Level);
        _allClaimed.SetActive(data.IsAllClaimed);
        // This also counts rewards that wait for an earlier one, so several rows can be
        // highlighted while the arrow marks a single tier.
        _highlight.SetActive(Array.Exists(data.Rewards, reward => reward != null && IsReady(reward.Status)));
        // The row is endless when all lanes that still have a reward here are endless.
        var isEndless = Array.Exists(data.Rewards, reward => reward != null) && Array.TrueForAll(data.Rewards, reward => reward?.Model.IsEndless() != false);
        // In the test above, an empty lane passes as endless because null != false is true. The
        // Exists check keeps a row without any reward from counting as endless.
        ShowGlow(isEndless, data.Level.ToZeroBasedIndex() % 2 == 0);
        if (isEndless) _number.Say("UI/TieredRewardProgression_Endless_Number");
        else _number.Say(Numbers.Write(BattlePassUIHelpers.GetTierDisplayNumber(data.Level)));
        _number.In(data.IsLastCompletedTier ? "goldText" : data.IsCompleted ? "text" : "muted");
        for (var i = 0; i < _lanes.Length; i++)
        {
            // Centres the reward in its column, which the container lays out from the same
            // numbers. With a LaneWidth of 300, lane 1 gets 124 + 300 + (300 - 12 - 144) / 2 =
            // 496, which leaves 72 on both sides within the 288 wide column.
            _lanes[i].Place.AnchoredPosition = new(BattlePassTieredRewardsContainer.FirstLane + i * data.SharedData.LaneWidth + (data.SharedData.LaneWidth - BattlePassTieredRewardsContainer.LaneGap - RewardSize) / 2, 0);
            Show(_lanes[i], data.Rewards[i]);
        }
    }

    protected override void Build()
    {
        _glow = Light("own+45/70", this, Align.MiddleLeft, -71, 0, GlowSize, GlowSize, "rays");
        _glow.Middle();
        _lastGlow = Light("gold", this, Align.MiddleLeft, -71, 0, GlowSize, GlowSize, "rays").Spin(6);
        _fill = Panel("bar.fill.gold", this, Align.MiddleLeft, 52, 0, 14, Height + 8);
        var rail = Panel("bar", this, Align.MiddleLeft, 50, 0, 18, Height + 8);
        // The rail is made after the fill but must lie below it, so it moves to the front of the
        // sibling order, where it is drawn first.
        rail.Transform.SiblingIndex = 0;
        _highlight = Panel("plate.next", this, Align.MiddleLeft, 0, 0, 118, 104).SceneObject;
        _plate = Panel("plate.dark", this, Align.MiddleLeft, 8, 0, 102, 90);
        _number = Text("", "heading.center", _plate, Align.MiddleCenter, 0, 1, 90, 54, Align.MiddleCenter);
        (_number.MinSize, _number.MaxSize) = (18, _number.FontSize);
        _allClaimed = Tick(_plate, Align.LowerRight, 10, -10, 38).SceneObject;
        _arrow = Sign("right", "gold", this, Align.MiddleLeft, 112, 0, 44).SceneObject;
        _arrow.Add<BattlePassArrowAnimation>();
        // The position 0 is provisional. Show sets it once the lane width is known.
        for (var i = 0; i < _lanes.Length; i++) _lanes[i] = new(this, At(Shape.New<RectTransform>($"{(TrackType)i}", "", this), Align.MiddleLeft, 0, 0, RewardSize, RewardSize));
    }

    /// <summary>
    /// A reward that waits for an earlier one has been earned, so it looks the same as a
    /// collectable one. The difference appears only on a tap.
    /// </summary>
    private static bool IsReady(RewardStatus status) => status is RewardStatus.Collectable or RewardStatus.NotCollectableBecausePreviousRewardNotCollected;

    /// <summary>Flips the background of every second row, so that neighbours don't look alike. An endless tier has its own light.</summary>
    private void ShowGlow(bool isEndless, bool isEven)
    {
        _glow.Transform.LocalScale = isEven ? new(1, -1, 1) : new(-1, 1, 1);
        _glow.SceneObject.SetActive(!isEndless);
        _lastGlow.SceneObject.SetActive(isEndless);
    }

    private void Show(Lane lane, BattlePassReward? reward)
    {
        lane.Place.SceneObject.SetActive(reward != null);
        // The other parts of the lane keep their earlier state, hidden together with their place.
        if (reward == null) return;
        var status = reward.Status;
        var isReady = IsReady(status);
        lane.Light.SceneObject.SetActive(isReady);
        lane.Ready.SetActive(isReady);
        // An endless reward shows how many rounds wait to be collected. The dot belongs to the
        // Ready frame, so a count of 0, which GetRewardStatus never reports as ready, stays
        // hidden.
        lane.Dot.Text = reward.Model.IsEndless() ? Numbers.Write(reward.Model.GetPendingEndlessAmount()) : "!";
        // In the paid lanes a lock means that the lane isn't bought, so missing progress brings up
        // a lock only in the free lane.
        lane.Lock.SetActive(status is RewardStatus.NotCollectableBecauseLaneLocked or RewardStatus.NotCollectableBecauseExtraPremiumNotBought
            || status == RewardStatus.NotCollectableBecauseOfProgress && reward.Track == TrackType.Normal);
        // The check runs only where a connection matters. HandleOnTapped reads its result under
        // the same two conditions.
        if (isReady && reward.Model.IsRewardOnlineOnly()) lane.Connection.Enable();
        else lane.Connection.Disable();
        lane.Veil.Color = Theme.Color(isReady || status == RewardStatus.Collected ? "night/0" : status == RewardStatus.NotCollectableBecauseOfProgress ? "night/20" : "night/46");
        var content = reward.Model.GetPossibleChestOrDroptableReward();
        lane.Chest.SceneObject.SetActive(content is PossibleChestReward);
        // A chest gets its tick from the lane. A drop table reward gets it from its own widget
        // through ShowCheckmark, and would have two if this didn't test for a chest.
        lane.Done.SetActive(content is PossibleChestReward && status == RewardStatus.Collected);
        if (content is PossibleChestReward chest) lane.ChestPicture.ShowChestImage(chest.ChestType, isOpen: status == RewardStatus.Collected);
        // Set anew on each Show, so that a reused row acts on the reward it displays now. The null
        // says that no reward widget was tapped.
        lane.OnTap = () => HandleOnTapped(reward, lane, null);
        if (content is not PossibleDropTableReward table) return;
        var widget = lane.Reward.Add();
        widget.Show(table.PossibleReward, new() { ShowCheckmark = status == RewardStatus.Collected, HideGreenDot = true });
        // Sends the widget's tap through the same claim rules as a chest, and passes the widget
        // along so that the default case can hand the tap back to it.
        widget.OnTap = () => HandleOnTapped(reward, lane, widget);
    }

    private void HandleOnTapped(BattlePassReward reward, Lane lane, RewardWidget? widget)
    {
        if (_data.SharedData.IsClaiming) return;
        switch (reward.Status)
        {
            case RewardStatus.Collected: Tell(KalnLocalization.BattlePass.BattlePass_Claim_Claimed); break;
            // The condition covers both statuses, so this case must stand before the two that
            // handle them separately. Otherwise an offline tap would start a claim.
            case RewardStatus.Collectable or RewardStatus.NotCollectableBecausePreviousRewardNotCollected when reward.Model.IsRewardOnlineOnly() && !lane.Connection.IsShowingOnline:
                Tell(KalnLocalization.OnlineFeatures.Submit_Flyout_Offline);
                break;
            case RewardStatus.NotCollectableBecausePreviousRewardNotCollected: Tell(KalnLocalization.BattlePass.BattlePass_Claim_ClaimEarlierRewardsFirst); break;
            case RewardStatus.Collectable:
                // The row may be showing other data by the time the claim ends. The local variable
                // makes sure that the flag is cleared on the object where it was set.
                var shared = _data.SharedData;
                shared.IsClaiming = true;
                // The callback ignores its argument, so whatever the result, taps work again and
                // the list is rebuilt. Until it runs, every row with this shared object ignores
                // taps.
                ViewCommandExecutor.ClaimBattlePassReward(reward.Track, _data.Level, lane.Place, _ =>
                {
                    shared.IsClaiming = false;
                    shared.Refresh();
                });
                break;
            default:
                // What remains is missing progress or a lane that isn't bought. The player can
                // still look at the contents, and an unbought lane adds a flyout about buying it.
                if (widget != null) widget.HandleOnTapped(widget.SceneObject);
                else if (reward.Model.GetPossibleChestOrDroptableReward() is PossibleChestReward chest) ViewCommandExecutor.ShowGenericChestContentPopup(chest.ChestId);
                // The flyout points to the button that sells the lane. At the reward, it would lie over the tooltip.
                var source = _data.SharedData.GetPremiumFlyoutSource;
                if (reward.Status == RewardStatus.NotCollectableBecauseLaneLocked) FlyoutManager?.ShowGenericMessage(KalnLocalization.BattlePass.BattlePass_Claim_GetPremium_Flyout, source);
                else if (reward.Status == RewardStatus.NotCollectableBecauseExtraPremiumNotBought) FlyoutManager?.ShowGenericMessage(KalnLocalization.BattlePass.BattlePass_Claim_GetExtraPremium_Flyout, source);
                break;
        }

        void Tell(Action<Localize> say) => FlyoutManager?.ShowGenericMessage(say, lane.Place.SceneObject);
    }

    /// <summary>The place of a lane's reward, with everything that can be drawn below and above it.</summary>
    private sealed class Lane
    {
        public readonly RectTransform Place;
        public readonly Image Light, Chest, ChestPicture, Veil;
        public readonly WidgetList<RewardWidget> Reward;
        public readonly SceneObject Ready, Lock, Done;
        public readonly TextLabel Dot;

        /// <summary>Some rewards are drawn by the server, and claiming them needs a connection.</summary>
        public readonly ConnectivityChecker Connection;
        public Action? OnTap;

        /// <summary>
        /// The order of creation is the order of drawing: light, chest and reward, then the veil
        /// over them, and the tick, frame, lock and offline sign on top.
        /// </summary>
        public Lane(IWidgetOwner owner, RectTransform place)
        {
            Place = place;
            Light = Parts.Light("gold/60", place, Align.MiddleCenter, 0, 0, RewardSize * 1.7f, RewardSize * 1.7f);
            // The lambda reads OnTap at the moment of the tap, so Show can replace the action
            // without wiring the image again.
            Chest = Shape.New<Image>("Chest", "tile.legendary", place).Stretch().Tap(() => OnTap?.Invoke());
            ChestPicture = Picture(null, Chest, Align.MiddleCenter, 0, 0, RewardSize * 0.8f, RewardSize * 0.8f);
            Reward = new(owner, Slot("Reward", place, Align.MiddleCenter, 0, 0, RewardSize, RewardSize), RewardSize, RewardSize);
            Veil = Shape.New<Image>("Veil", "", place).Stretch(4, 4, 4, 4);
            (Veil.Sprite, Veil.RaycastTarget, Veil.KeepAspect) = (Sprite.White, false, false);
            Done = Tick(place, Align.MiddleCenter, 0, 0, RewardSize * 0.42f).SceneObject;
            var ready = Shape.New<Image>("Ready", "frame.highlight", place).Stretch(-5, -5, -5, -5);
            ready.RaycastTarget = false;
            Ready = ready.SceneObject;
            Dot = Parts.Dot(ready, "!", Align.UpperRight, 14, 14).GetInChildren<TextLabel>(inactive: true)[0];
            var closed = Panel("badge.dark", place, Align.UpperRight, 8, 8, 46, 46);
            Sign("lock", "text", closed, Align.MiddleCenter, 0, 0, 40);
            Lock = closed.SceneObject;
            var offline = Sign("offline", "enemy+30", place, Align.LowerRight, 6, -6, 52);
            Connection = place.SceneObject.Add<ConnectivityChecker>();
            Connection.NoConnectionIcon = offline.SceneObject;
            // These parts lie over the reward and would swallow its taps. Searching inactive
            // objects too reaches graphics that are hidden at this point, as well as children such
            // as the dot.
            foreach (var graphic in (ReadOnlySpan<Component>)[ready, closed, offline, Done.Transform])
                foreach (var part in graphic.GetInChildren<Graphic>(inactive: true)) part.RaycastTarget = false;
        }
    }
}

/// <summary>Moves an arrow towards something and back, again and again.</summary>
public sealed class BattlePassArrowAnimation : Behaviour
{
    public float XMovement = 20, DurationInSeconds = 1;

    protected override void OnStarted()
    {
        var place = RectTransform;
        // The end point is worked out once from where the arrow stands at the start, so it must be
        // placed before then. From x 112 it swings to 132 and back.
        var move = Tween.To(this, () => place.AnchoredPosition, to => place.AnchoredPosition = to, place.AnchoredPosition + new Vector2(XMovement, 0), DurationInSeconds, Ease.SineInOut);
        (move.Loops, move.PingPong) = (-1, true);
    }
}
