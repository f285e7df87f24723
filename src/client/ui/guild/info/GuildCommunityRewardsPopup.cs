/*
 * Shows the members' gifts to the guild as one scrolling list, grouped by day, with a total and
 * two buttons below. Show stores the two callbacks, hands the data to UpdateUI and then fits and
 * scrolls the list. UpdateUI takes back the old rows and fills the list from pooled header and
 * sponsor widgets. The two flags it sets are read later by the functions that Build gave to the
 * buttons. The widgets are reused, so their Show methods must set everything that can differ
 * between two rows.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// The first access creates the popup and keeps it in the property's backing field; later
    /// accesses return the same instance.
    /// </summary>
    public IMenu<GuildCommunityRewardsPopup> GuildCommunityRewardsPopup_ => field ??= Create<GuildCommunityRewardsPopup>();
}

/// <summary>The gifts that purchases of members have brought to all, the newest first.</summary>
public sealed class GuildCommunityRewardsPopup : PanelPopup
{
    private const float MostHeight = 1000, WideHeight = 560;

    /// <summary>
    /// UpdateUI reads the days, and the contributions within a day, from the end, so both lists
    /// must come with the oldest first.
    /// </summary>
    public sealed record GuildCommunityRewardsInfo(List<CommunityRewardHeaderWidget.Day> ContributionDays, int totalAmountToCollect, bool hasOffersToBuy);

    /// <summary>
    /// Both widget lists put their rows into the same scroll content, so the mix of headers and
    /// sponsors comes from the order of the Add calls in UpdateUI.
    /// </summary>
    private WidgetList<CommunityRewardHeaderWidget> _headers = null!;
    private WidgetList<CommunityRewardSponsorWidget> _sponsors = null!;
    private ScrollRect _scrollRect = null!;
    private SceneObject _nothing = null!;
    private TextLabel _total = null!;
    private Button _claimAllButton = null!, _returnFavorButton = null!;
    /// <summary>
    /// Kept as fields because the functions passed to TellWhyNot are made once in Build but must
    /// answer for the data shown last.
    /// </summary>
    private bool _hasRewards, _hasOffers;
    /// <summary>
    /// Empty until the first Show. The click handlers read these fields at the time of the click,
    /// so another Show replaces the callbacks without rebuilding the buttons.
    /// </summary>
    private Action<Transform>? _onClaimClicked, _onReturnFavorClicked;

    protected override string Title => "UI/GuildCommunityRewardsPopup_Title";
    public override HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.No;

    public void Show(GuildCommunityRewardsInfo data, Action<Transform> onClaimClicked, Action<Transform> onReturnFavorClicked)
    {
        (_onClaimClicked, _onReturnFavorClicked) = (onClaimClicked, onReturnFavorClicked);
        // The rows must exist and the height must be fitted before the scroll position is set,
        // because a normalized position is relative to the size of both.
        UpdateUI(data);
        AnimateShow();
        Fit();
        _scrollRect.NormalizedPosition = Vector2.One;
    }

    protected override void Fit() => _scrollRect.FitHeight(PageLayout.IsWide ? WideHeight : MostHeight);

    /// <summary>
    /// Can also be called alone to refresh the content: it leaves the callbacks, the height and the
    /// scroll position as they are.
    /// </summary>
    public void UpdateUI(GuildCommunityRewardsInfo data)
    {
        // Without this the new rows would join those of the previous call.
        ReturnAllTrackedInstancesToPool();
        // The static call yields a reversed view and leaves the caller's list as it is, while the
        // list's own Reverse method would turn it round in place. Days [Mon, Tue], with
        // contributions [a, b] on Tue, give header Tue, b, a, header Mon.
        foreach (var day in Enumerable.Reverse(data.ContributionDays))
        {
            _headers.Add().Show(day);
            foreach (var contribution in Enumerable.Reverse(day.Contributions)) _sponsors.Add().Show(contribution);
        }
        // Depends on the days alone: a day without contributions still gets its header and hides
        // this text.
        _nothing.SetActive(data.ContributionDays.Count == 0);
        _total.Text = Numbers.Write(data.totalAmountToCollect);
        (_hasRewards, _hasOffers) = (data.totalAmountToCollect > 0, data.hasOffersToBuy);
        // The style and the reason given by TellWhyNot rest on the same flag, so a total of 0
        // turns the button off and supplies its explanation too.
        _claimAllButton.Style(_hasRewards ? "button.green" : "button.off");
        _returnFavorButton.Style(_hasOffers ? "button.turquoise" : "button.off");
    }

    protected override void Build()
    {
        Text("UI/GuildCommunityRewardsPopup_Description", "body.center", Body).In("muted+20");
        var list = Scroll(Body);
        // Scroll returns the content that takes the rows. The ScrollRect, whose height and
        // position are set elsewhere, is found among its parents.
        _scrollRect = list.GetInParents<ScrollRect>(true)!;
        // Lies in the list but is not a pooled widget, so UpdateUI switches it on and off instead
        // of returning it.
        _nothing = Text("UI/GuildCommunityRewardsPopup_Nothing", "body.center", list).SceneObject;
        (_headers, _sponsors) = (new(this, list), new(this, list));
        var total = Row(Body, 14);
        total.ChildAlignment = Align.MiddleCenter;
        Text("UI/GuildCommunityRewardsPopup_ToCollect", "body", total);
        Sign(RewardWidget.SignOf(ResourceType.guildCredits), total.NameAtRest("Resources/guildCredits_Plural"), 44);
        _total = Text("", "heading", total);
        var buttons = Row(Body, 20);
        buttons.ExpandWidth = true;
        // The function uses the button's own field, which is assigned by the time anybody can
        // click. A null from TellWhyNot's function means that there is nothing to explain.
        _returnFavorButton = Act("UI/GuildCommunityRewardsPopup_ReturnFavor", "button.turquoise", buttons, () => _onReturnFavorClicked?.Invoke(_returnFavorButton.Transform))
            .TellWhyNot(() => _hasOffers ? null : TermOf(KalnLocalization.Guilds.GuildCommunityRewardsPopup.GuildsRewardsFlyout_nofavor));
        _claimAllButton = Act("UI/Inbox_ClaimAll", "button.green", buttons, () => _onClaimClicked?.Invoke(_claimAllButton.Transform))
            .TellWhyNot(() => _hasRewards ? null : TermOf(KalnLocalization.Guilds.GuildCommunityRewardsPopup.GuildsRewardsFlyout_ClaimAll));
    }
}

public sealed class CommunityRewardHeaderWidget : PoolableWidget
{
    /// <summary>
    /// The caller decides IsToday; the widget does not compare the date with a clock, so the
    /// heading changes only with new data.
    /// </summary>
    public sealed record Day(DateTime Date, bool IsToday, List<CommunityRewardSponsorWidget.SponsorContribution> Contributions);

    private TextLabel _label = null!;

    public void Show(Day day)
    {
        if (day.IsToday) _label.Say(KalnLocalization.Guilds.GuildCommunityRewardsPopup.Today);
        else _label.Say(() => Numbers.Write(day.Date));
    }

    protected override void Build()
    {
        this.AsStack();
        _label = Text("", "heading", this).In("muted+30");
    }
}

public sealed class CommunityRewardSponsorWidget : PoolableWidget
{
    private const float AvatarSize = 84;

    /// <summary>A day of a subscription and the number of its days.</summary>
    public sealed record SubscriptionData(int day, int totalDays);

    public sealed record SponsorContribution(
        string PlayerName, AvatarData AvatarData, string offerTitleLocaKey, Reward Reward, bool Claimed, bool IsMe, SubscriptionData? SubscriptionData, DateTime Date);

    private RectTransform _playerAvatarContainer = null!;
    private TextLabel _nameLabel = null!;
    private Localize _offerLabel = null!, _rewardTypeLabel = null!, _rewardAmountLabel = null!;
    private SceneObject _checkmark = null!, _subscription = null!;
    /// <summary>
    /// Null while no avatar is borrowed: taken at the first Show after leaving the pool and
    /// forgotten in ReturnToPool.
    /// </summary>
    private PlayerAvatarWidget? _avatar;

    public void Show(SponsorContribution contribution)
    {
        _nameLabel.Text = PlayerText.Of(contribution.PlayerName);
        KalnLocalization.Guilds.GuildCommunityRewardsPopup.RewardAmount(_rewardAmountLabel, contribution.Reward.Amount);
        // The positional pattern fails on null, so a contribution without subscription data falls
        // to the single reward. SubscriptionData(3, 30) gives day 3 and total 30.
        if (contribution.SubscriptionData is var (day, total)) KalnLocalization.Guilds.GuildCommunityRewardsPopup.SubscriptionReward(_rewardTypeLabel, day, total);
        else KalnLocalization.Guilds.GuildCommunityRewardsPopup.SingleTimeReward(_rewardTypeLabel);
        KalnLocalization.Guilds.GuildCommunityRewardsPopup.Offer(_offerLabel, contribution.offerTitleLocaKey);
        _checkmark.SetActive(contribution.Claimed);
        _subscription.SetActive(contribution.SubscriptionData != null);
        // The player's own row keeps its style even when claimed; the lower alpha and the
        // checkmark still show that it is claimed.
        this.Style(contribution.IsMe ? "line.own" : contribution.Claimed ? "line.off" : "line");
        GetOrAddComponent<CanvasGroup>().Alpha = contribution.Claimed ? 0.6f : 1;
        // Repeated calls of Show reuse the avatar instead of borrowing another one into the same
        // container.
        if (_avatar == null) _avatar = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<PlayerAvatarWidget>(AvatarSize, AvatarSize), _playerAvatarContainer);
        _avatar.Show(contribution.AvatarData);
    }

    public override void ReturnToPool()
    {
        // The avatar is tracked for this widget and goes back with it. A kept reference could
        // change an avatar that another row has borrowed since.
        base.ReturnToPool();
        _avatar = null;
    }

    protected override void Build()
    {
        this.AsRow(18, "line").Padding = new(18, 22, 12, 12);
        _playerAvatarContainer = Shape.New<RectTransform>("Avatar", "", this).Size(AvatarSize, AvatarSize);
        var words = Stack(this, 2).Grow();
        _nameLabel = Text("", "heading", words);
        // The KalnLocalization methods called in Show write to a Localize and not to a label, so
        // the component is added to the label's object.
        _offerLabel = Text("", "body", words).SceneObject.Add<Localize>();
        _rewardTypeLabel = Text("", "caption", words).SceneObject.Add<Localize>();
        _subscription = Sign("again", "gold", this, 40).SceneObject;
        _checkmark = Tick(this, Align.MiddleRight, 0, 0, 44).Flow().SceneObject;
        Sign(RewardWidget.SignOf(ResourceType.guildCredits), this, 40).NameAtRest("Resources/guildCredits_Plural");
        _rewardAmountLabel = Text("", "number", this).SceneObject.Add<Localize>();
    }
}
