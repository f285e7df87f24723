/*
 * Shows one row in a list of places, or one tip after a defeat, with picture, words, chance and a
 * button to go there. Build makes the parts once, and the pooled row is then filled by Show or
 * ShowDefeatTip, each of which must reset what the other may have left. Both store an action in
 * _onGoToLocation, which a tap on the button or the row runs. While a place is set, OnFrame keeps
 * its attempts and time up to date; a tip has no place and stands still.
 */
using System.Globalization;
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A place where the player can get something, or advice that leads to one. One that is closed still tells why.</summary>
public sealed class WhereToFindLocationWidget : PoolableWidget
{
    private const float Size = 96;

    private Image _icon = null!;
    private Localize _title = null!, _description = null!, _opens = null!;
    private TextLabel _chance = null!, _more = null!;
    private Button _go = null!, _chances = null!;
    private SceneObject _below = null!;
    /// <summary>
    /// Null while the row shows a tip or failed to show a place. OnFrame and the chances button
    /// then do nothing.
    /// </summary>
    private WhereToFindPlace? _place;
    private Action<SceneObject>? _onGoToLocation;
    /// <summary>
    /// The number of attempts last drawn. OnFrame compares it with the current one to notice a
    /// change; a place without attempts stores 1.
    /// </summary>
    private int _currentAttemptCount;
    private readonly IntervalScheduler _everySecond = new(1);
    /// <summary>
    /// The clock when the place was shown. Time left is counted from here, so a place with 60
    /// seconds left counts as outdated once more than 61 have passed.
    /// </summary>
    private double _opened;
    /// <summary>
    /// The wish to stand out as the best. ShowOpen grants it only while the place is open.
    /// </summary>
    private bool _isBest, _isCampaignAndAvailable;

    /// <summary>A battle that can be fought now, for automated play.</summary>
    public bool Debug_IsCampaignAndAvailable() => _isCampaignAndAvailable;

    /// <summary>What was announced has begun a moment ago, or what was there is over.</summary>
    internal bool IsOutdated => _place is { TimeLeft: { } left } && left > TimeSpan.Zero && Clock.RealNow - _opened > left.TotalSeconds + 1;

    /// <param name="isBest">What most players will choose.</param>
    public void Show(WhereToFindLocationWidgetData data, bool isBest = false)
    {
        if (WhereToFindPlace.Of(data, Menus) is not { } place)
        {
            KalnViewLogger.Log("Can't show WhereToFindLocationWidgetData", LogTopic.QuestQuickLinks, LogLevel.Error, StackDict.New("data", data));
            // The row may still have the words and the way of another place.
            (_place, _onGoToLocation, _isCampaignAndAvailable) = (null, null, false);
            // Only hides the row and does not switch it on again when a later place succeeds; that
            // is left to whoever shows the row.
            SceneObject.SetActive(false);
            return;
        }
        (_place, _isBest, _opened) = (place, isBest, Clock.RealNow);
        _everySecond.Expire();
        // Whether the place refuses is asked at the tap, not now, as it can change while the row
        // is open. A refusal shows its reason at the tapped object and goes nowhere.
        _onGoToLocation = anchor =>
        {
            if (place.Refuse() is { } reason) FlyoutManager?.ShowGenericMessage(reason, anchor);
            else data.OnGoToTapped();
        };
        // A tip sets the title in body style and may hide the line below, so both are put back.
        _title.Label.Style("heading");
        _below.SetActive(true);
        place.Texts(_title, _description);
        _opens.SceneObject.SetActive(!place.IsOpen && place.Opens != null);
        if (!place.IsOpen) place.Opens?.Invoke(_opens);
        // This needs the words from Texts above. A description without a text, or with an empty
        // one, would otherwise leave a gap.
        _description.SceneObject.SetActive(_description.Term != KalnLocalization.NotLocalized && _description.Label.Text != "");
        _icon.Enabled = true;
        // The picture of a quest hangs below the icon as children, which would stay on top of the
        // next place's picture.
        _icon.Transform.Clear();
        if (data.WhereToFindData.Source() is WhereToFind_QuestLocation_Data { QuestModel: { } quest }) KalnWidgets.ShowQuestIcon(quest, _icon, "own+45");
        else _icon.Sprite = KalnVisuals.WhereToFindSprite(data.WhereToFindData.Source()) ?? place.Picture ?? (place.Face is { } face ? RewardWidget.PictureOf(face) : place.Faction is { } faction ? KalnVisuals.FactionSprite(faction) : KalnVisuals.FindSprite(place.Sign) ?? Theme.Icon("map"));
        // Only campaign battles show a chance to players, and only when the row comes from a
        // search, not from the other sources.
        var isBattle = data.WhereToFindData.Source() is WhereToFind_CampaignBattleLocation_Data;
        _isCampaignAndAvailable = isBattle && place.IsOpen;
        // What shop and quests give comes for certain, or has chances of its own.
        var chance = isBattle && data.WhereToFindDataSource == WhereToFindDataSource.WhereToFind ? data.WhereToFindData.Probability() : 0;
        // In cheat mode the exact value is shown for each place: 12.5 becomes 12.50%. Players get
        // whole numbers from 1 to 100, so a chance of 0.4, which rounds to 0, is raised to 1. Zero
        // shows nothing.
        if (Menus.Settings.IsCheatModeEnabled()) _chance.Text = (data.WhereToFindData.Probability() / 100).ToString("0.00%", CultureInfo.InvariantCulture);
        else if (chance > 0) _chance.Say("UI/WhereToFind_ChanceEach", ("CHANCE", Numbers.Percent((long)Math.Clamp(Math.Round(chance), 1, 100))));
        else _chance.Say("");
        _chances.SceneObject.SetActive(place.ShowChances != null);
        _currentAttemptCount = place.Attempts?.GetCurrentAmount() ?? 1;
        ShowOpen(place.IsOpen);
        ShowTime();
    }

    /// <param name="onClose">Leaves the screen that shows the tip.</param>
    public void ShowDefeatTip(DefeatTip defeatTip, Action? onClose)
    {
        var link = defeatTip.GoToLink;
        (_place, _isBest, _isCampaignAndAvailable) = (null, false, false);
        _onGoToLocation = _ =>
        {
            if (string.IsNullOrEmpty(link)) return;
            // The link is followed only when the game goes back to its menus, so it must be stored
            // before onClose leaves the screen. A tip without a link does not close anything.
            Menus?.visualQuery.OverrideTargetMenuWhenGoingBackToMeta(InitialScreenAfterLoading.DeepLinks, link, preceedMetaPopups: true);
            onClose?.Invoke();
        };
        // Advice is a sentence.
        _title.Label.Style("body");
        // Testers see where it leads.
        var isLinkShown = !string.IsNullOrEmpty(link) && Menus?.Settings.IsCheatModeEnabled() == true;
        _below.SetActive(isLinkShown);
        _description.SceneObject.SetActive(isLinkShown);
        _opens.SceneObject.SetActive(false);
        _more.SceneObject.SetActive(false);
        if (isLinkShown) KalnLocalization.SetRawTextWithComposition(_description, link!);
        KalnLocalization.SetRawTextWithComposition(_title, defeatTip.Text ?? "");
        _chance.Text = "";
        _chances.SceneObject.SetActive(false);
        // Sets the colour of the icon and shows the go button, so the lines that whiten the icon
        // and hide the button for a tip without a link must follow it.
        ShowOpen(true);
        // The row may have shown a quest before, whose picture hangs below it.
        _icon.Enabled = true;
        _icon.Transform.Clear();
        (_icon.Sprite, _icon.Color) = (KalnVisuals.FindSprite(defeatTip.Icon) ?? Art.IconArt.Get("item", defeatTip.Icon ?? ""), Color.White);
        _go.SceneObject.SetActive(!string.IsNullOrEmpty(link));
    }

    public void OnGoButtonPressed(SceneObject anchor) => _onGoToLocation?.Invoke(anchor);
    public void OnChanceOfPressed() => _place?.ShowChances?.Invoke();

    protected override void Build()
    {
        var row = this.AsRow(18, "line");
        _icon = Shape.New<Image>("Sign", "", row).Size(Size, Size);
        var words = Stack(row, 2).Grow();
        _title = Text("", "heading", words).SceneObject.Add<Localize>();
        var below = Row(words, 12);
        _below = below.SceneObject;
        _description = Text("", "caption", below).In("muted+20").SceneObject.Add<Localize>();
        _more = Text("", "caption", below).In("gold");
        _opens = Text("", "caption", words).In("gold").SceneObject.Add<Localize>();
        _chance = Text("", "number", row).In("green+20").NameAtRest("UI/WhereToFind_Chance", "UI/WhereToFind_Chance_Text");
        _chances = Act("", "button.icon", row, OnChanceOfPressed, "dice").NameAtRest(KalnLocalization.Loot.DropTablePopup.DroptableRewardPopup_TrackLabel_DropChances);
        // The button is read at the tap, when the field has been set. It serves as the anchor for
        // a message of refusal.
        _go = Act("UI/WhereToFind_Go", "button", row, () => OnGoButtonPressed(_go.SceneObject));
        // The whole row acts like the button, even when closed, so the player can learn the
        // reason.
        this.Tap(() => OnGoButtonPressed(SceneObject));
    }

    protected override void OnFrame()
    {
        if (_place == null) return;
        // Attempts can be spent or reset while the row is visible. The row then opens or closes by
        // whether any are left, and the expired timer makes ShowTime run in this same frame.
        if (_place.Attempts is { } attempts && attempts.GetCurrentAmount() != _currentAttemptCount)
        {
            _currentAttemptCount = attempts.GetCurrentAmount();
            ShowOpen(_currentAttemptCount > 0);
            _everySecond.Expire();
        }
        if (_everySecond.IsScheduled()) ShowTime();
    }

    private void ShowOpen(bool isOpen)
    {
        var isBest = _isBest && isOpen;
        this.Style(!isOpen ? "line.off" : isBest ? "line.gold" : "line");
        _icon.Color = !isOpen ? new(0.45f, 0.48f, 0.6f) : _place?.Face != null || _place?.Picture != null ? Color.White : Theme.Color(_place?.IsFeatured == true ? "gold" : "own+45");
        _icon.Breathe(_place?.IsFeatured == true ? 0.08f : 0);
        // A tip may have hidden the button. A closed place keeps it in a dull style, as a tap
        // explains why it is closed.
        _go.SceneObject.SetActive(true);
        _go.Style(!isOpen ? "button.off" : isBest ? "button.primary" : "button").Breathe(isBest ? 0.015f : 0);
    }

    /// <summary>What is left of the attempts or the time.</summary>
    private void ShowTime()
    {
        // A place without a time limit gives null, and null is not greater than zero, so the time
        // is left out. With 60 seconds at the start and 45 passed, 15 remain.
        var left = _place!.TimeLeft - TimeSpan.FromSeconds(Clock.RealNow - _opened);
        _more.SceneObject.SetActive(left > TimeSpan.Zero || _place.Attempts != null);
        // Attempts go before time when a place has both. Once too few are left to spend, the line
        // tells when they are reset.
        if (_place.Attempts is { } attempts)
        {
            if (attempts.CanSpendDefaultAmount()) _more.Say("UI/WhereToFind_Attempts", ("AMOUNT", attempts.GetCurrentAmount()));
            else _more.Say(KalnLocalization.Ui.CampaignBattleToken_Timer, TimeStringUtil.GetPrimaryTimeLeft(attempts.TimeUntilNextReset()));
        }
        else if (left > TimeSpan.Zero)
        {
            var text = TimeStringUtil.GetPrimaryTimeLeft(left.Value);
            if (_place.IsTeaser) _more.Say(KalnLocalization.Ui.SpecialSummoningPortal_Unlocks_In, text);
            else _more.Say(KalnLocalization.Ui.SpecialOffer_TimeLeftText, text);
        }
    }
}
