/*
 * Shows a member's request for upgrades and lets other members give to it. Build lays out the
 * parts, and Show fills them, also when the same request comes again with a new amount. Three
 * flags, set by Show and RefreshOwnedAmount, decide whether the player can give; CanDonate and
 * WhyNot both read them. A tap on the button refreshes the owned amount, then either tells the
 * reason for refusal or sends the gift through ViewCommandExecutor. ReturnToPool forgets the
 * request, so the widget can serve another one.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A member's request for upgrades in the chat. Members who give one get a reward.</summary>
public sealed class ChatGiftingRequestWidget : ChatMessageWidget
{
    private const float UpgradeSize = 112, BubbleWidth = 760;

    private RectTransform _face = null!;
    private TextLabel _playerNameText = null!, _rewardAmount = null!;
    private Localize _titleLocalize = null!, _upgradeNameLocalize = null!, _receivedProgressBarLocalize = null!, _ownedLocalize = null!;
    private SceneObject _bottomContainer = null!;
    private Image _rewardIcon = null!;
    private RectProgressBar _donatedProgressBar = null!;
    private Button _donate = null!;
    private RectTransform _upgradeContainer = null!;
    /// <summary>
    /// Fetched from the pool by the first Show and kept until ReturnToPool.
    /// </summary>
    private UpgradeWidget? _upgradeWidget;
    private IUpgradeModel _upgradeModel = null!;
    private DateTime _time;
    private string _giftingRequestId = "", _playerName = "";
    /// <summary>
    /// The first two are set by Show from the request, the last by RefreshOwnedAmount from the
    /// player's stock.
    /// </summary>
    private bool _isFulfilled, _isMine, _iHaveResource;
    private int _lastReceivedAmount;

    public override DateTime GetTime() => _time;

    public void Show(GuildGiftingRequestChatMessage request, string playerName)
    {
        var (received, requested) = (request.ReceivedAmount, request.RequestedAmount);
        // Both comparisons need the old field values, so they come before the assignments. Going
        // from 3 to 4 of 10 on the same request gives isSame and isChanged, and the bar moves to
        // 4; a repeated 3 leaves the bar alone.
        var isSame = _giftingRequestId == request.RequestId;
        var isChanged = !isSame || _lastReceivedAmount != received;
        (_isMine, _isFulfilled, _upgradeModel, _time) = (request.IsMine, received >= requested, request.UpgradeModel, request.Time);
        (_giftingRequestId, _playerName, _lastReceivedAmount) = (request.RequestId, playerName, received);
        // Reads the time through GetTime, so _time must be set already.
        UpdateTime();
        TakeSide(_isMine);
        // Hides the whole row with upgrade, bar and button once enough was received, for example
        // 10 of 10. The title then tells the result.
        _bottomContainer.SetActive(!_isFulfilled);
        if (_isFulfilled) KalnLocalization.Guilds.Chat.ChatGiftingRequestWidget.CompletedTile(_titleLocalize, _upgradeModel.Id, received);
        else KalnLocalization.Guilds.Chat.ChatGiftingRequestWidget.Title(_titleLocalize);
        ShowName(_playerNameText, playerName, request.SourceUser.SafeRole());
        ShowAvatar(_face, request.SourceUser.Avatar);
        if (_upgradeWidget == null) _upgradeWidget = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<UpgradeWidget>(UpgradeSize, UpgradeSize), _upgradeContainer);
        _upgradeWidget.Show(_upgradeModel, OnUpgradeTapped, UpgradeWidget.Options.HideAmount | UpgradeWidget.Options.HideGreenDot);
        KalnLocalization.Upgrades.UpgradeName(_upgradeNameLocalize, _upgradeModel.Id);
        if (isChanged)
        {
            // The maximum is at least 1, so a request for 0 does not give the bar an empty range.
            // The bar's own text is hidden because a separate label states the progress.
            _donatedProgressBar.Init(Math.Max(1, requested), hideText: true);
            // The bar is only animated for gifts to the request that is shown already.
            if (isSame && !_isFulfilled) _donatedProgressBar.AnimateToValue(received);
            else _donatedProgressBar.ImmediatelySetValue(received);
            KalnLocalization.Guilds.Chat.ChatGiftingRequestWidget.ReceivedProgress(_receivedProgressBarLocalize, requested, received);
        }
        // Has to follow the assignments above: it reads the model, and CanDonate reads both
        // request flags.
        RefreshOwnedAmount();
        _rewardAmount.Text = Numbers.Write(request.ResourceRewardAmount);
        var (sign, color) = RewardWidget.SignOf(request.ResourceTypeReward);
        (_rewardIcon.Sprite, _rewardIcon.Color) = (sign, color);
    }

    /// <summary>
    /// Runs on each Show, before each gift, and as the callback of the popup that tells where to
    /// find the upgrade, since the stock can change in between.
    /// </summary>
    public void RefreshOwnedAmount()
    {
        var amount = _upgradeModel.GetAmount();
        _iHaveResource = amount > 0;
        KalnLocalization.Guilds.Chat.ChatGiftingRequestWidget.OwnedAmount(_ownedLocalize, amount);
        // Just the style changes here. Turning down a tap is the work of
        // HandleOnDonateButtonClicked, which can then tell the reason.
        _donate.Style(CanDonate() ? "button.green" : "button.off");
    }

    /// <summary>
    /// True exactly when WhyNot returns null. A new condition has to go into both.
    /// </summary>
    public bool CanDonate() => !_isFulfilled && !_isMine && _iHaveResource;

    public void HandleOnDonateButtonClicked()
    {
        // The last upgrade may have been given to another request meanwhile.
        RefreshOwnedAmount();
        if (WhyNot() is { } reason) FlyoutManager?.ShowGenericMessage(reason, _donate.SceneObject);
        else
        {
            // The data are read first: the last piece ends the request, whose widget is then cleared.
            var (source, upgrade, player) = (_donate.RectTransform.OnScreen().Center, _upgradeModel.Id, _playerName);
            ViewCommandExecutor.DonateToGuildGiftRequest(_giftingRequestId, (error, trigger) =>
            {
                // Executed with or without an error, starting from the button's position at the
                // tap; the thanks are shown only without one.
                trigger?.Execute(new(source, 0));
                if (error == null) FlyoutManager?.ShowGenericMessage(label => KalnLocalization.Guilds.Chat.ChatGiftingRequestWidget.Thanks(label, upgrade, player), SceneObject);
            });
        }
    }

    /// <summary>
    /// Returns null when the player can give. The first match wins: for an own request that is also
    /// fulfilled, the player is told that it is their own.
    /// </summary>
    private Action<Localize>? WhyNot() =>
        _isMine ? KalnLocalization.Guilds.Chat.ChatGiftingRequestWidget.NoDonationIsMine
        : _isFulfilled ? KalnLocalization.Guilds.Chat.ChatGiftingRequestWidget.NoDonationIsFulfilled
        : _iHaveResource ? null : label => KalnLocalization.Guilds.Chat.ChatGiftingRequestWidget.NoDonationNoResource(label, _upgradeModel.Id);

    /// <summary>
    /// Dropping the widget makes the next Show fetch a new one. Forgetting the id makes the next
    /// request count as new, so its bar is set at once and not animated from the old amount.
    /// </summary>
    public override void ReturnToPool()
    {
        base.ReturnToPool();
        (_upgradeWidget, _giftingRequestId) = (null, "");
    }

    protected override void Build()
    {
        (_face, var bubble) = BuildBubble();
        // BuildBubble makes the bubble as wide as its content. Here it gets a preferred width and
        // stretches its rows, so the growing parts have room to fill.
        bubble.SceneObject.Add<LayoutElement>().PreferredWidth = BubbleWidth;
        bubble.ExpandWidth = true;
        var head = Row(bubble, 10);
        _playerNameText = Text("", "body", head).In("own+50");
        _titleLocalize = Text("", "caption", head).Grow().SceneObject.Add<Localize>();
        var row = Row(bubble, 18);
        // The row itself is what Show hides for a fulfilled request; the head above it stays
        // visible.
        _bottomContainer = row.SceneObject;
        _upgradeContainer = Shape.New<RectTransform>("Upgrade", "", row).Size(UpgradeSize, UpgradeSize);
        var middle = Stack(row, 4).Grow();
        _upgradeNameLocalize = Text("", "body", middle).SceneObject.Add<Localize>();
        _donatedProgressBar = Progress(middle, "bar.fill.green");
        // Placed on the bar itself, in place of the text that Show hides.
        _receivedProgressBarLocalize = Text("", "number.center", _donatedProgressBar, Align.MiddleCenter, 0, 0, 240, 40, Align.MiddleCenter).Rim().SceneObject.Add<Localize>();
        _ownedLocalize = Text("", "caption", middle).SceneObject.Add<Localize>();
        _donate = Shape.New<Button>("UI/GuildsScreen_Chat_Give", "button.green", row);
        _donate.SceneObject.Add<Irrevocable>();
        var words = Stack(_donate, 4);
        words.ChildAlignment = Align.MiddleCenter;
        Text("UI/GuildsScreen_Chat_Give", "heading.center", words);
        var reward = Row(words, 8, "pill.low");
        reward.Padding = new(12, 16, 3, 3);
        _rewardIcon = Sign("coin", "gold", reward, 34);
        _rewardAmount = Text("", "number", reward);
        _donate.Clicked.Add(HandleOnDonateButtonClicked);
        _donate.Feel();
        // Passes the method, not its result, so the reason is worked out from the flags at the
        // time of asking.
        _donate.TellWhyNot(WhyNot);
    }

    private void OnUpgradeTapped(UpgradeWidget upgradeWidget) => ViewCommandExecutor.ShowWhereToFindUpgradePopup(_upgradeModel, RefreshOwnedAmount);
}
