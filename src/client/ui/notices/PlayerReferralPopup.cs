/*
 * Lets a player share a referral code, enter a friend's code and see the friends who came. The
 * interstitial popup only invites, and leads through ShowPlayerReferralPopup to the main one. That
 * one listens for referral changes from Show until OnStartedHiding, and UpdateUI redraws it from
 * the referral progression, ending with a new loading of the friends. Loading friends and
 * submitting a code are both answered later, perhaps after the popup has closed, so _loading and
 * _isSubmitting decide what may still happen then.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<PlayerReferralPopup> playerReferralPopup => field ??= Create<PlayerReferralPopup>(it => it.Init(Player.ReferralProgression, Player.pvpProgression));
    public IMenu<PlayerReferralInterstitialPopup> playerReferralInterstitialPopup => field ??= Create<PlayerReferralInterstitialPopup>(it => it.Init(Player.ReferralProgression));
}

public sealed partial class ViewCommandExecutor
{
    /// <summary>
    /// Does nothing when the feature is completely disabled, so callers need no check of their own.
    /// </summary>
    public void ShowPlayerReferralPopup()
    {
        if (!menus.Player.FeatureUnlocker.IsReferAFriendCompletelyDisabled()) menus.playerReferralPopup.Get()!.Show();
    }

    public void SharePlayerReferralCode()
    {
        var text = KalnLocalization.PlayerReferral.ShareCodeMessage(menus.Player.ReferralProgression.FormattedReferralCode ?? "");
        Share(ShareMode.Natively, text, text);
    }
}

/// <summary>Invites the player to bring friends.</summary>
public sealed class PlayerReferralInterstitialPopup : PanelPopup
{
    private IReferralProgression _referrals = null!;
    private TextLabel _subtitle = null!;

    protected override string Title => "UI/PlayerReferral_Popup_Title";

    public void Init(IReferralProgression referralProgression) => _referrals = referralProgression;

    public void Show()
    {
        // The amount is read again at each showing, so Init must have run before. It is 0 when
        // entering a code earns no gems.
        _subtitle.Say(KalnLocalization.PlayerReferral.Interstitial_Description, _referrals.GetGemsForCode());
        AnimateShow();
    }

    protected override void Build()
    {
        var picture = Shape.New<RectTransform>("Picture", "", Body).Size(0, 260);
        Light("cyan/60", picture, Align.MiddleCenter, 0, 0, 560, 460);
        Thing("gems.3", "rare", picture, Align.MiddleCenter, 0, 0, 260);
        _subtitle = Text("", "body.center", Body);
        var buttons = Row(Body);
        Act("UI/PlayerReferral_Interstitial_No", "button", buttons, HandleOnCloseTapped).Main();
        Act("UI/PlayerReferral_Interstitial_Yes", "button.primary", buttons, () =>
        {
            // This popup is closed before the other one is asked for. The command may still open
            // nothing, when the feature is disabled.
            HandleOnCloseTapped();
            ViewCommandExecutor.ShowPlayerReferralPopup();
        }).Main().Grow();
    }
}

/// <summary>The player's own code, the field for a friend's code, and the friends who have come.</summary>
public sealed class PlayerReferralPopup : PanelPopup, IReferralChangeListener, CancellableInputFieldDelegate
{
    /// <summary>
    /// The input limit is far above the length of a code, because the field also takes a whole
    /// pasted message, from which HandleOnInputFieldTextChanged picks the code.
    /// </summary>
    private const int MaxInputLength = 1000, SecondsToAnswer = 15;
    /// <summary>
    /// A height for FitHeight, not a number of friends.
    /// </summary>
    private const float MostFriends = 420;

    /// <summary>
    /// The keys have to be in lower case, as the input is lowered before the lookup: "Hello" finds
    /// "hello".
    /// </summary>
    private static readonly Dictionary<string, string> _defaultAnswers = new() { ["hello"] = "hi!", ["?"] = "!" };

    private IReferralProgression _referrals = null!;
    private IPvpProgression _players = null!;
    private TextLabel _subtitle = null!, _code = null!, _reward = null!, _noFriends = null!;
    private CancellableInputField _input = null!;
    private OnlineOfflineButton _submit = null!;
    private SceneObject _spinner = null!;
    private ScrollRect _scroll = null!;
    private WidgetList<PlayerReferralPlayerWidget> _friends = null!;
    /// <summary>
    /// The newest loading of friends. Cancelling it makes its answer be dropped; it is null before
    /// the first loading and after hiding.
    /// </summary>
    private CancellationTokenSource? _loading;
    /// <summary>
    /// True from the sending of a code until its answer, also when the popup is closed and opened
    /// again in between. It is separate from the button's busy state, which can end earlier.
    /// </summary>
    private bool _isSubmitting;

    protected override string Title => "UI/PlayerReferral_Popup_Title";

    public void Init(IReferralProgression referralProgression, IPvpProgression pvpProgression) => (_referrals, _players) = (referralProgression, pvpProgression);

    /// <summary>
    /// Needs Init first. The listener registered here is removed in OnStartedHiding, so the two
    /// have to stay a pair.
    /// </summary>
    public void Show()
    {
        _referrals.RegisterStateChangedListener(this);
        _input.Reset();
        UpdateUI();
        AnimateShow();
    }

    public void HandleOnReferralStateChanged() => UpdateUI();

    protected override void Build()
    {
        _subtitle = Text("", "body.center", Body).Explain("UI/PlayerReferral_Popup_Title", TermOf(KalnLocalization.PlayerReferral.Popup_InfoTooltip));
        var own = Row(Body, 16, "well");
        own.Padding = new(28, 16, 12, 12);
        _code = Text("", "title", own).In("gold").Grow();
        Act("UI/PlayerReferral_Popup_Share", "button.info", own, () =>
        {
            ViewCommandExecutor.SharePlayerReferralCode();
            FlyoutManager?.ShowGenericMessage("UI/Settings_Copied", _code.SceneObject);
        }, "link");
        _reward = Text("", "heading", Body);
        var code = Row(Body, 12);
        _input = Shape.New<CancellableInputField>("ReferralCode", "input", code).Grow();
        _input.Limit = MaxInputLength;
        _input.SetDelegate(this);
        // The action given to Act is empty, because presses are handled by the callback given to
        // Init below.
        _submit = OnlineOfflineButton.On(Act("UI/PlayerReferral_Popup_Submit", "button.green", code, () => { }, "check"));
        // The button itself tells why it does nothing, so that it has no check.
        _submit.Init(_ => HandleOnSubmitCodeButtonClicked(), null);
        Text("UI/PlayerReferral_Popup_Friends", "heading", Body);
        _noFriends = Text("", "body", Body).In("muted+20");
        _spinner = Sign("again", "muted+30", Body, 64).SceneObject;
        _spinner.Add<Turning>();
        // Scroll returns the content, so the ScrollRect, which is shown, hidden and fitted later,
        // is looked up among its parents.
        var friends = Scroll(Body);
        (_scroll, _friends) = (friends.GetInParents<ScrollRect>(true)!, new(this, friends));
    }

    protected override void OnStartedHiding()
    {
        base.OnStartedHiding();
        _referrals.UnregisterStateChangedListener(this);
        // Only the loading of friends is cancelled. A submitted code stays under way, and its
        // callback still clears _isSubmitting.
        _loading?.Cancel();
        _loading = null;
        _submit.Hide();
    }

    private void UpdateUI()
    {
        var gems = _referrals.GetGemsForCode();
        _subtitle.Say(KalnLocalization.PlayerReferral.PlayerReferralPopup_Subtitle, gems);
        _code.Text = _referrals.FormattedReferralCode ?? "";
        var isReferred = _referrals.HasBeenReferred();
        _reward.Say(KalnLocalization.PlayerReferral.Popup_RewardText, gems);
        _reward.SceneObject.SetActive(!isReferred);
        // The field is cleared only for a player who has been referred. A state change while
        // somebody is typing therefore keeps the text.
        if (isReferred) _input.Reset();
        _input.Interactable = !isReferred;
        _input.Placeholder.Say(isReferred ? KalnLocalization.PlayerReferral.Popup_Input_Placeholder_Registered : KalnLocalization.PlayerReferral.Popup_Input_Placeholder_Normal);
        _submit.Show(isOnlineOnly: !isReferred);
        _submit.SetAllowed(_referrals.IsAllowedToRegister(Platform.DESKTOP) == ReferralSubmitAllowed.Yes);
        ShowRecruitedFriends();
    }

    /// <summary>The field accepts a whole message that contains the code.</summary>
    public void HandleOnInputFieldTextChanged(string text)
    {
        // Text no longer than a formatted code is left alone, so typing is not disturbed. Longer
        // text is split into words without their outer punctuation. If the length were 9, "Use
        // ABCD-1234!" would give "Use" and "ABCD-1234"; the second fits, and is taken if it equals
        // its own formatted form, whatever its case. Without such a word the text stays as it is.
        var length = _referrals.CodeFormat.FormattedLength;
        if (text.Length > length
            && text.Split(' ', '\n').Select(word => word.Trim('.', ',', '!', '?', ':', '"'))
                .FirstOrDefault(word => word.Length == length && word.Equals(_referrals.GetFormattedCode(word), StringComparison.OrdinalIgnoreCase)) is { } code) _input.SetSilently(code);
    }

    public void HandleOnInputFieldSelected(string text) => HandleOnInputFieldTextChanged(text);

    /// <summary>The enter key does not send the code, as that can't be undone; only the button does.</summary>
    public void HandleOnConfirmedInputFieldText(string text) { }

    private void HandleOnSubmitCodeButtonClicked()
    {
        var code = _input.Text;
        // The reply does not end the method: the same text still goes through the checks below.
        if (_defaultAnswers.TryGetValue(code.ToLowerInvariant(), out var answer)) FlyoutManager?.ShowGenericMessage(label => label.SetRawText(answer), _submit.SceneObject);
        if (_submit.IsBusy) return;
        // A code is being checked already, and another one would be refused after it.
        if (_isSubmitting)
        {
            TellToWait();
            return;
        }
        var allowed = _referrals.IsAllowedToRegister(Platform.DESKTOP);
        // Yes_Cheated shows its message and goes on to the sending. The other refusals end here,
        // and those without a case of their own are told as locked.
        if (allowed == ReferralSubmitAllowed.Yes_Cheated) FlyoutManager?.ShowGenericMessage(label => label.SetRawText("CHEAT MODE\nENABLED!"), _submit.SceneObject);
        else if (allowed != ReferralSubmitAllowed.Yes)
        {
            Tell(allowed switch
            {
                ReferralSubmitAllowed.No_GameCenter => KalnLocalization.PlayerReferral.Submit_Flyout_GameCenter,
                ReferralSubmitAllowed.No_GooglePlay => KalnLocalization.PlayerReferral.Submit_Flyout_GooglePlay,
                ReferralSubmitAllowed.No_AlreadyRegistered => KalnLocalization.PlayerReferral.Submit_Flyout_AlreadySubmitted,
                ReferralSubmitAllowed.No_VellId => KalnLocalization.PlayerReferral.Submit_Flyout_VellId,
                _ => KalnLocalization.PlayerReferral.Submit_Flyout_Locked,
            });
            return;
        }
        // Only a definite "offline" stops the code. When Services is null the comparison with
        // false fails, and the code is sent.
        if (Menus.Services?.connectionService.IsOnline() == false)
        {
            Tell(KalnLocalization.PlayerReferral.Submit_Flyout_Offline);
            return;
        }
        var status = _referrals.IsValidCode(code);
        if (status != ReferralCodeStatus.Ok)
        {
            Tell(status == ReferralCodeStatus.Own ? KalnLocalization.PlayerReferral.Submit_Flyout_OwnCode : KalnLocalization.PlayerReferral.Submit_Flyout_WrongFormat);
            return;
        }
        // Set before the call, so that a callback that runs at once can clear it again.
        _isSubmitting = true;
        // TellToWait checks _isSubmitting at the moment it runs, so an answer that came in the
        // meantime keeps the message away.
        _submit.SetBusy(true, SecondsToAnswer, () => Menus.TellWhenReady(TellToWait));
        _referrals.RegisterInstallReferrer(code, Platform.DESKTOP, (isActivated, _) =>
        {
            // Cleared before the returns below; otherwise an answer to a closed popup would leave
            // it refusing later codes.
            _isSubmitting = false;
            if (this == null) return;
            _submit.SetBusy(false);
            // A player who has closed the popup is told by a letter.
            if (IsHidden()) return;
            Tell(isActivated ? KalnLocalization.PlayerReferral.Submit_Flyout_Success : KalnLocalization.PlayerReferral.Submit_Flyout_InvalidCode);
            // A refused code stays in the field, so that the player can correct it.
            if (!isActivated) return;
            _input.Reset();
            UpdateUI();
        });

        void TellToWait()
        {
            if (_isSubmitting) ViewCommandExecutor.ShowSimpleMessagePopup("PromoCode/Redeem_TooLong", null);
        }

        void Tell(Action<Localize> flyout) => FlyoutManager?.ShowGenericMessage(flyout, _submit.SceneObject);
    }

    /// <summary>
    /// Callers do not wait for this: the part up to the await runs within UpdateUI, the rest when
    /// the profiles arrive.
    /// </summary>
    private async void ShowRecruitedFriends()
    {
        // The older loading is cancelled and its rows are returned first, as its late answer would
        // otherwise add rows to the new list.
        _loading?.Cancel();
        ReturnAllTrackedInstancesToPool();
        // Friends without a user id can't be looked up and are left out, so they don't count for
        // the "no friends" text either.
        List<ReferralPlayerInfo> friends = [.. _referrals.ReferredFriends.Where(friend => friend.UserId != null).OrderBy(friend => friend.UserId, StringComparer.Ordinal)];
        _spinner.SetActive(friends.Count > 0);
        _scroll.SceneObject.SetActive(false);
        _noFriends.SceneObject.SetActive(friends.Count == 0);
        _noFriends.Say("UI/PlayerReferral_Popup_NoFriends");
        if (friends.Count == 0) return;
        // The local variable keeps this call's own source, since the field may hold a newer one,
        // or null, after the await.
        var loading = _loading = new();
        var answer = await _players.GetPlayerProfilesAsync(friends.ConvertAll(friend => friend.UserId!));
        if (loading.IsCancellationRequested || this == null) return;
        _spinner.SetActive(false);
        _noFriends.SceneObject.SetActive(answer.HasError());
        if (answer.HasError())
        {
            _noFriends.Say("UI/PlayerReferral_Popup_LoadError");
            return;
        }
        _scroll.SceneObject.SetActive(true);
        // The rows follow the order of the answer. A profile that matches no friend is skipped,
        // and a friend without a profile gets no row.
        foreach (var profile in answer.Data!)
            if (friends.Find(friend => friend.UserId == profile.userId) is { } friend) _friends.Add().Show(friend, profile.heroInfo?.player, HandleOnFriendClicked);
        // Fitted last, when the rows are in the list.
        _scroll.FitHeight(MostFriends);
    }

    /// <summary>
    /// A friend whose player data is missing still opens a profile, with an empty name and the
    /// default avatar.
    /// </summary>
    private void HandleOnFriendClicked(string userId, PublicPlayerDto? player) =>
        ViewCommandExecutor.ShowPlayerProfilePopup(userId, player?.name ?? "", player?.profile?.avatar ?? AvatarData.CreateDefault());
}

/// <summary>A friend who has come, with the reached milestones and the rewards for them.</summary>
public sealed class PlayerReferralPlayerWidget : PoolableWidget
{
    private const float FaceSize = 92;

    private WidgetList<PlayerAvatarWidget> _avatar = null!;
    private TextLabel _name = null!, _milestone = null!, _gems = null!;
    private SceneObject _reward = null!;
    private Action _onPressed = null!;

    public void Show(ReferralPlayerInfo referralPlayerInfo, PublicPlayerDto? playerDto, Action<string, PublicPlayerDto?> onPlayerPressed)
    {
        // The id must not be null here; ShowRecruitedFriends has filtered out friends without one.
        _onPressed = () => onPlayerPressed(referralPlayerInfo.UserId!, playerDto);
        _avatar.Add().Show(playerDto?.profile?.avatar ?? AvatarData.CreateDefault());
        _name.Text = PlayerText.Of(playerDto?.name);
        _milestone.SceneObject.SetActive(referralPlayerInfo.ReachedMilestone != null);
        if (referralPlayerInfo.ReachedMilestone is { } milestone) _milestone.Say(KalnLocalization.PlayerReferral.Milestone, milestone.GetStringValue() ?? "");
        // Null hides the reward, while collected gems of 0 are shown as a number.
        _reward.SetActive(referralPlayerInfo.GemsCollected != null);
        _gems.Text = Numbers.Write(referralPlayerInfo.GemsCollected ?? 0);
    }

    protected override void Build()
    {
        this.AsRow(18, "line");
        _avatar = new(this, Row(this, 0), FaceSize, FaceSize);
        var words = Stack(this, 2).Grow();
        _name = Text("", "body", words);
        _milestone = Text("", "caption", words);
        var reward = Row(this, 8);
        Sign(RewardWidget.SignOf(ResourceType.gems), reward, 44);
        (_reward, _gems) = (reward.SceneObject, Text("", "number", reward));
        // The field is read at the time of the tap, so a widget that is shown again for another
        // friend calls the action of its latest Show.
        this.Tap(() => _onPressed());
    }
}

/// <summary>
/// Finds the first reward of the CODE_ENTERED milestone whose resource type is gems and returns its
/// amount. With 100 of another resource and 50 gems the result is 50; a second gem reward would not
/// be added, and without any the result is 0. Both popups take their amount from here.
/// </summary>
internal static class ReferralRewards
{
    /// <summary>The gems for a friend who enters the player's code.</summary>
    public static int GetGemsForCode(this IReferralProgression referrals) =>
        referrals.GetRewardsForMilestone(new(PlayerReferralMilestoneType.CODE_ENTERED)).Find(reward => reward.TryGetResourceType(out var type) && type == ResourceType.gems)?.Amount ?? 0;
}
