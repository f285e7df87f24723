/*
 * Shows the player's inbox as one scrolling list, with closed letters as compact rows and opened
 * ones as full sheets. Init hands over the progression and must come before Show, which registers
 * the screen as its listener until it is hidden or destroyed. Changed letters and a timer lead to
 * a refresh in OnFrame. Fill sorts the letters, and ShowLetters splits them into sections of
 * closed rows followed by one sheet. Rows and sheets call back into the screen to open or delete a
 * letter, but send claims straight to the command executor.
 */
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Created on first use and then kept, so the places and open letters inside the screen survive
    /// between two visits until Show clears them.
    /// </summary>
    public IMenu<InboxScreen> inboxScreen => field ??= navigation.CreateMenu<InboxScreen>(it => it.Init(Player.InboxProgression));
}

/// <summary>The player's letters, new ones first. A tap opens a letter and marks it as read, another tap closes it. Its rewards can be claimed without opening it.</summary>
[Route(ScreenType.Inbox)]
public sealed class InboxScreen : PageScreen, IInboxChangeListener
{
    private const float RefreshTimeEveryS = 60;
    /// <summary>
    /// Applied after sorting, so it is the letters with the lowest places that are left out.
    /// </summary>
    private const int MaxAmountToShow = 100;

    /// <summary>The milliseconds by which a read letter counts as older, about 25 days.</summary>
    private const long LaterWhenRead = int.MaxValue;

    /// <summary>The places of the letters, which they keep until the page is opened again, even after they were read.</summary>
    private readonly Dictionary<InboxItemGUID, long> _places = [];
    /// <summary>
    /// Null until Init has run, which is why OnDestroyed checks it.
    /// </summary>
    private IInboxProgression _inboxProgression = null!;

    /// <summary>The open letters, each with the closed ones before it.</summary>
    private readonly List<(LongList<InboxWidget, InboxEntry> Closed, OpenLetter Open)> _sections = [];
    /// <summary>
    /// Ids of the letters shown as sheets. An id whose letter is gone has no effect, as ShowLetters
    /// looks only through the letters it is given.
    /// </summary>
    private readonly HashSet<InboxItemGUID> _open = [];
    private VerticalLayout _letters = null!;
    private ScrollRect _scroll = null!;
    private TextLabel _new = null!, _count = null!;
    private SceneObject _noMessages = null!, _list = null!;
    private Button _deleteRead = null!, _claimAll = null!;
    private readonly IntervalScheduler _refresh = new(RefreshTimeEveryS);
    /// <summary>
    /// Set by the listener methods and cleared by Fill, so any number of changes before the next
    /// frame costs one refresh.
    /// </summary>
    private bool _needsRefresh;

    /// <summary>When a letter was last changed or removed. Another letter's button may have moved under the finger by then.</summary>
    private Appearance? _changed;

    protected override string Title => "UI/Inbox_Title";

    public void Init(IInboxProgression inboxProgression) => _inboxProgression = inboxProgression;

    /// <summary>
    /// Forgets places and open letters only when coming from hidden. Calling it on a visible screen
    /// scrolls to the top but leaves the order and the opened letters as they are.
    /// </summary>
    public override void Show()
    {
        if (IsHidden())
        {
            _places.Clear();
            _open.Clear();
        }
        _inboxProgression.RegisterInboxChangedListener(this);
        ScrollToTop();
        base.Show();
    }

    public void ScrollToTop() => _scroll.ScrollToTop();

    // Several letters can change in one frame, so that the list is filled once.
    public void HandleOnAllInboxItemsUpdated() => _needsRefresh = true;
    /// <summary>
    /// Unlike an update of all items, a change or removal of one letter also sets the moment that
    /// Delete checks.
    /// </summary>
    public void HandleOnInboxItemChanged(IInboxItem item) => (_needsRefresh, _changed) = (true, Appearance.Now);
    public void HandleOnInboxItemRemoved(InboxItemGUID id) => (_needsRefresh, _changed) = (true, Appearance.Now);

    protected override void Build()
    {
        // The text for an empty inbox, the heading and the list are all built once here; Fill only
        // switches them on and off.
        _noMessages = Nothing("scroll", "rare", "UI/Inbox_Empty_Title", "UI/Inbox_Empty", Body, Align.MiddleCenter, 0, 60).SceneObject;
        var head = Row(Body);
        _new = Text("", "heading", head);
        _list = head.SceneObject;
        _letters = Stack(Scroll(Body, PageLayout.Width), 12);
        // The scroll area is found through the parents of the letters' layout, so it has to be
        // looked up after the layout was placed in it.
        _scroll = _letters.GetInParents<ScrollRect>(true)!;
        var below = Row(Body);
        below.Padding = new(0, 0, 0, 24);
        // The button to delete stays in its place when the button to claim is hidden. Otherwise it could get a tap that was meant for claiming.
        _deleteRead = Act("UI/Inbox_DeleteRead", "button", below, ViewCommandExecutor.DeleteAllReadInboxItems, "trash");
        _count = Text("", "caption", below).Grow();
        _claimAll = Act("UI/Inbox_ClaimAll", "button.green", below, () => ViewCommandExecutor.ClaimAllInboxItems(), "gift");
        _claimAll.SceneObject.Add<GreenAsGold>();
    }

    /// <summary>
    /// Letters for which InboxLetter.Of gives null are dropped before sorting, so they neither take
    /// one of the 100 places nor keep the empty text away. The order of equal places relies on
    /// OrderByDescending being stable: the reversal before it decides.
    /// </summary>
    protected override void Fill()
    {
        _needsRefresh = false;
        // A fill for any reason starts the 60 seconds anew, so the timed refresh does not follow
        // shortly after one caused by a change.
        _refresh.Restart();
        // Of letters with the same time the last one comes first.
        var letters = _inboxProgression.GetUserInboxItems().Select(item => (Item: item, Letter: InboxLetter.Of(item, Menus.Player)!)).Where(it => it.Letter != null)
            .Reverse().OrderByDescending(it => GetPlace(it.Item)).Take(MaxAmountToShow).ToList();
        Head.SceneObject.SetActive(false);
        _noMessages.SetActive(letters.Count == 0);
        // The heading with the number of new letters is hidden when none of the shown letters is
        // unread.
        _list.SetActive(letters.Exists(it => !it.Item.read));
        _deleteRead.Interactable = letters.Count > 0;
        ShowLetters(letters.ConvertAll(it => new InboxEntry(it.Item, it.Letter, Open, Delete)));
        // Gifts and read letters are counted over the whole inbox, but new ones only among those
        // shown. With 130 unread letters the heading says 100, while the button to claim all still
        // takes the other 30 into account.
        var gifts = _inboxProgression.GetUserInboxItems().Count(it => it is IRewardedInboxItem { claimed: false });
        var read = _inboxProgression.GetUserInboxItems().Count(it => it.read);
        _new.Say("UI/Inbox_New", ("AMOUNT", letters.Count(it => !it.Item.read)));
        if (read > 0) _count.Say("UI/Inbox_Read", ("AMOUNT", read));
        else _count.Say("");
        // A single gift has its own button, so claiming all is offered from two unclaimed gifts
        // on.
        _claimAll.SceneObject.SetActive(gifts > 1);
    }

    /// <summary>
    /// Each pass takes the closed letters up to the next open one, and that one. With A to E and C
    /// open, the first section gets A and B as rows and C as sheet; the second gets D and E, and
    /// its sheet is hidden. Sections are reused from fill to fill.
    /// </summary>
    private void ShowLetters(List<InboxEntry> letters)
    {
        var (used, next) = (0, 0);
        while (next < letters.Count)
        {
            var open = letters.FindIndex(next, it => _open.Contains(it.Item.id));
            // Without a further open letter the rest of the list is closed. If the open letter
            // comes first, end equals next and the list of rows stays empty and hidden.
            var end = open < 0 ? letters.Count : open;
            // New sections are appended to the same layout, rows before sheet, so the order in
            // _sections is also the order on the screen.
            if (used == _sections.Count) _sections.Add((new(this, Menus, _letters, PageLayout.Width, InboxWidget.Height), OpenLetter.Create(this, _letters, ViewCommandExecutor, Open, Delete)));
            var (closed, letter) = _sections[used++];
            closed.SceneObject.SetActive(end > next);
            closed.Show(letters[next..end]);
            letter.SceneObject.SetActive(open >= 0);
            if (open >= 0) letter.Show(letters[open].Item, letters[open].Letter, Menus.Player.TimeSource);
            // Steps over the open letter as well. If it was the last one, next equals the count
            // and no empty section follows.
            next = end + 1;
        }
        foreach (var (closed, letter) in _sections.Skip(used))
        {
            // Sections left from a fill with more open letters give up their rows. Hiding the
            // sheet also makes its Letter null, so Open cannot find an outdated one.
            closed.Clear();
            closed.SceneObject.SetActive(false);
            letter.SceneObject.SetActive(false);
        }
    }

    protected override void OnFrame()
    {
        // The list is also updated regularly, as the ages of the letters change.
        if (_needsRefresh || _refresh.IsScheduled()) Menus.Refresh();
    }

    /// <summary>
    /// A hidden screen needs no change events, as the next Show registers it again.
    /// </summary>
    protected override void HideInternal()
    {
        _inboxProgression.UnregisterInboxChangedListener(this);
        base.HideInternal();
    }

    protected override void OnDestroyed()
    {
        // Also runs for a screen that was hidden before, so the progression can be asked to remove
        // a listener that is already gone.
        _inboxProgression?.UnregisterInboxChangedListener(this);
        base.OnDestroyed();
    }

    /// <summary>
    /// The first call for a letter fixes its place, so a letter read while the page is open does
    /// not jump away. One read before and 1 hour old ranks as if it were almost 25 days old: below
    /// an unread letter of 10 days, but above an unread one of 30 days.
    /// </summary>
    private long GetPlace(IUserInboxItem item)
    {
        if (!_places.TryGetValue(item.id, out var place)) _places[item.id] = place = item.createdAt - (item.read ? LaterWhenRead : 0);
        return place;
    }

    /// <summary>Opens a letter, or closes an open one.</summary>
    private void Open(InboxItemGUID id)
    {
        // Remove returns false when the letter was not open, and only then is it added, so one
        // method serves the rows and the heads of sheets.
        if (!_open.Remove(id)) _open.Add(id);
        // A letter with rewards stays new until they are claimed.
        if (_inboxProgression.GetUserInboxItems().FirstOrDefault(it => it.id == id) is { read: false } and not IRewardedInboxItem) ViewCommandExecutor.ReadInboxItem(id);
        Refresh();
        // The refresh may have created or moved the sheet, so the layout has to be computed before
        // its position on the screen is compared below.
        Canvas.LayoutAll();
        // Ends here when the letter was closed or is not among the shown ones. Find then returns a
        // pair of nulls, which the pattern turns down.
        if (!_open.Contains(id) || _sections.Find(it => it.Open.Letter == id).Open is not { } letter) return;
        // Scrolls only if the letter's Y is smaller than that of the scroll area; otherwise the
        // list stays where the player left it.
        if (letter.RectTransform.OnScreen().Y < _scroll.RectTransform.OnScreen().Y) _scroll.ScrollVerticallyToElementImmediately(letter.RectTransform);
        // The row that was tapped no longer stands for this letter, so the focus moves to the
        // head, where the same key press closes it again.
        KeyFocus.PassTo(letter.Head);
    }

    /// <summary>Deletes a letter. The second of two quick taps is ignored, as it was meant for a reward or another letter.</summary>
    private void Delete(InboxItemGUID id)
    {
        // Before the first change _changed is null, which does not match the pattern, so the
        // letter is deleted.
        if (_changed is not { IsRead: false }) ViewCommandExecutor.DeleteInboxItem(id);
    }

    /// <summary>The age of a letter as a text.</summary>
    internal static string Ago(IUserInboxItem item, ITimeSource time) => HudTexts.Format(
        "UI/GuildsScreen_Chat_TimeDiff_Text", KalnLocalization.Time.DaysOrHoursOrMinutesOrLessThanMinuteTimeFormat(time.GetServerTimeUtcAsDateTime() - item.GetDateTime()));
}

/// <summary>
/// Bundles a letter with the screen's callbacks, so a pooled row can act on its letter without
/// knowing the screen.
/// </summary>
internal sealed record InboxEntry(IUserInboxItem Item, InboxLetter Letter, Action<InboxItemGUID> Open, Action<InboxItemGUID> Delete);

/// <summary>A closed letter in the list, with its sender, title and rewards.</summary>
public sealed class InboxWidget : PoolableWidget, IWidgetWithData<InboxEntry>
{
    /// <summary>
    /// Also given to the list as the height of its rows, so both change together. The edge takes 48
    /// less, which is 72.
    /// </summary>
    internal const float Height = 120;
    private const float IconSize = 68, RewardSize = 84;

    private Image _icon = null!, _edge = null!, _new = null!;
    private Localize _title = null!, _sender = null!;
    private TextLabel _time = null!, _more = null!, _claimed = null!;
    private WidgetList<RewardWidget> _reward = null!;
    private WidgetList<PlayerAvatarWidget> _avatar = null!;
    private WidgetList<GuildEmblemWidget> _emblem = null!;
    private Button _claim = null!, _delete = null!;
    /// <summary>
    /// Replaced at each Show. The handlers made in Build read these fields and _id at the time of
    /// the tap, so a reused row acts on its current letter.
    /// </summary>
    private Action _open = null!, _throwAway = null!;
    private InboxItemGUID _id;

    void IWidgetWithData<InboxEntry>.Show(InboxEntry entry)
    {
        var (item, letter, open, delete) = entry;
        (_id, _open, _throwAway) = (item.id, () => open(item.id), () => delete(item.id));
        this.Style(item.read ? "line.off" : "line");
        letter.ShowIcon(_icon, _edge, _emblem, isQuiet: item.read);
        // The avatar takes the place of the icon, so just one of them is visible.
        _icon.SceneObject.SetActive(letter.Avatar == null);
        if (letter.Avatar is { } avatar) _avatar.Add().Show(avatar);
        letter.Title(_title);
        _title.Label.In(item.read ? "muted" : "text");
        letter.Sender(_sender);
        _time.Text = InboxScreen.Ago(item, Player.TimeSource);
        _new.SceneObject.SetActive(!item.read);
        var present = item as IRewardedInboxItem;
        var isClaimed = present is { claimed: true };
        _claimed.SceneObject.SetActive(isClaimed);
        _claim.SceneObject.SetActive(present != null && !isClaimed);
        // Only read letters can be deleted, and rewards have to be claimed first.
        _delete.SceneObject.SetActive(item.read);
        // Letters without rewards get an empty list, so the tile and the number after it are left
        // out.
        var rewards = present?.GetConvertedRewards().Sum() ?? [];
        _more.SceneObject.SetActive(rewards.Count > 1);
        // The row has room for one tile, so three rewards show the first and "+2". For none or one
        // the text makes no sense, but it is hidden.
        _more.Text = $"+{rewards.Count - 1}";
        if (rewards is [var first, ..])
        {
            var tile = _reward.Add();
            tile.Show(first, InboxLetter.LookOfRewards(isClaimed));
            // The tile handles taps itself, so it is given the same action as the row around it.
            tile.OnTap = _open;
        }
        // Has to come after the avatar and the reward were added, or they would keep their colours
        // in a grey row.
        ShowAsGrey(item.read);
    }

    public override void ReturnToPool()
    {
        // The next user of the widget gets its rewards and faces, which must not stay grey.
        ShowAsGrey(false);
        base.ReturnToPool();
    }

    private void ShowAsGrey(bool isGrey)
    {
        foreach (Transform part in Transform) part.SceneObject.ShowAllChildrenAsGreySlow(isGrey);
    }

    protected override void Build()
    {
        this.AsRow(20, "line");
        _icon = Sign("mail", "muted", this, IconSize);
        _emblem = new(this, _icon, IconSize, IconSize);
        _avatar = new(this, Row(this, 0), IconSize, IconSize);
        var words = Stack(this, 2).Grow();
        _title = Text("", "body", words).SceneObject.Add<Localize>();
        var from = Row(words, 12);
        _sender = Text("", "caption", from).SceneObject.Add<Localize>();
        _time = Text("", "caption", from).In("muted");
        _reward = new(this, Row(this, 0), RewardSize, RewardSize);
        _more = Text("", "body", this).In("muted+30");
        _claimed = Text("UI/Inbox_Claimed", "caption", this).In("muted+30");
        _claim = Act("UI/Inbox_Claim", "button.green", this, () => ViewCommandExecutor.ClaimInboxItem(_id));
        _delete = Act("", "button.icon", this, () => _throwAway(), "trash");
        _delete.SceneObject.Name = "UI/Inbox_Delete";
        Sign("down", "muted", this, 46);
        _new = Dot(this, "!", Align.UpperLeft, 4, -2);
        _edge = InboxLetter.Edge(this, Height - 48);
        this.Tap(() => _open());
    }
}

/// <summary>An open letter with its text and rewards. A tap on its head closes it.</summary>
internal sealed class OpenLetter : Behaviour
{
    private const float FaceSize = 72, RewardSize = 150, PictureSize = 240;
    private const int MostRewards = 12;

    private TextLabel _time = null!, _more = null!;
    private Localize _title = null!, _sender = null!, _body = null!;
    private Image _icon = null!, _edge = null!, _new = null!;
    private WidgetList<ConversionWidget> _conversions = null!;
    private WidgetList<PlayerAvatarWidget> _avatar = null!;
    private WidgetList<GuildEmblemWidget> _emblem = null!;
    private WidgetList<RewardWidget> _rewards = null!;
    private SceneObject _claimed = null!, _buttons = null!, _conversionArea = null!, _rewardArea = null!;
    private Button _claim = null!, _delete = null!;
    private IUserInboxItem _item = null!;

    /// <summary>
    /// Null while the sheet is hidden, although _item still holds the last letter. An active sheet
    /// needs a Show first, which ShowLetters sees to.
    /// </summary>
    public InboxItemGUID? Letter => SceneObject.ActiveSelf ? _item.id : null;
    public Button Head { get; private set; } = null!;

    /// <summary>
    /// Builds the sheet once; Show fills it for one letter after another. The handlers therefore
    /// read _item when tapped instead of keeping an id. The action onClosed is the screen's Open,
    /// which closes a letter that is already open.
    /// </summary>
    public static OpenLetter Create(IWidgetOwner owner, EngineObject parent, IViewCommandExecutor commands, Action<InboxItemGUID> onClosed, Action<InboxItemGUID> delete)
    {
        var sheet = Stack(parent, 18, "sheet");
        var it = sheet.SceneObject.Add<OpenLetter>();
        Light("own/60", sheet, Align.UpperRight, 190, 234, 640, 640);
        Thing("scroll", "rare", sheet, Align.UpperRight, -10, 30, PictureSize);
        var head = Stack(sheet, 8);
        // The padding uses the size of the picture, so the words of the head stay clear of it;
        // both have to change together.
        head.Padding = new(0, PictureSize, 0, 0);
        it.Head = head.Tap(() => onClosed(it._item.id)).Get<Button>()!;
        it._title = Text("", "title", head).SceneObject.Add<Localize>();
        var from = Row(head, 16);
        it._icon = Sign("mail", "muted", from, FaceSize);
        it._emblem = new(owner, it._icon, FaceSize, FaceSize);
        it._avatar = new(owner, Row(from, 0), FaceSize, FaceSize);
        it._sender = Text("", "body", from).SceneObject.Add<Localize>();
        it._time = Text("", "body", from).In("muted");
        it._new = Dot(from, "!").Flow();
        // The arrow of the closed row, mirrored by the height of -1 so that it points up.
        Sign("down", "muted", from, 46).Middle().Transform.LocalScale = new(1, -1, 1);
        (it._body = Text("", "body", sheet).SceneObject.Add<Localize>()).Label.Wrap = true;
        var (conversions, rewards) = (Stack(sheet, 8), Grid(sheet, RewardSize));
        (it._conversionArea, it._conversions) = (conversions.SceneObject, new(owner, conversions));
        (it._rewardArea, it._rewards) = (rewards.SceneObject, new(owner, rewards, RewardSize, RewardSize));
        it._more = Text("", "heading", sheet).In("muted+30");
        var buttons = Row(sheet);
        it._buttons = buttons.SceneObject;
        it._delete = Act("", "button.icon", buttons, () => delete(it._item.id), "trash");
        it._delete.SceneObject.Name = "UI/Inbox_Delete";
        it._claim = Act("UI/Inbox_Claim", "button.primary", buttons, () => commands.ClaimInboxItem(it._item.id)).Main().Grow().Breathe();
        var claimed = Row(buttons, 12);
        Sign("check", "green+20", claimed, 48);
        Text("UI/Inbox_Claimed", "body", claimed).In("green+20");
        it._claimed = claimed.SceneObject;
        it._edge = InboxLetter.Edge(sheet, PictureSize);
        return it;
    }

    public void Show(IUserInboxItem item, InboxLetter letter, ITimeSource time)
    {
        _item = item;
        letter.Title(_title);
        letter.Sender(_sender);
        letter.Body(_body);
        letter.ShowIcon(_icon, _edge, _emblem, isQuiet: false);
        _icon.SceneObject.SetActive(letter.Avatar == null);
        if (letter.Avatar is { } avatar) _avatar.Add().Show(avatar);
        _time.Text = InboxScreen.Ago(item, time);
        _conversionArea.SetActive(letter.Conversions.Count > 0);
        foreach (var (leftOver, into) in letter.Conversions) _conversions.Add().Show(leftOver, into, letter.Faction);
        var present = item as IRewardedInboxItem;
        var isClaimed = present is { claimed: true };
        var rewards = present?.GetConvertedRewards() ?? [];
        _rewardArea.SetActive(rewards.Count > 0);
        var sums = rewards.Sum();
        // With 15 sums, 12 tiles and "+3" are shown. The warning is logged again at each refresh
        // while the letter is open.
        if (sums.Count > MostRewards) KalnViewLogger.Log($"Too many rewards to display, some are hidden ({sums.Count} rewards in inbox item {item.id})", LogTopic.Inbox, LogLevel.Warning);
        _more.SceneObject.SetActive(sums.Count > MostRewards);
        _more.Text = $"+{sums.Count - MostRewards}";
        foreach (var reward in sums.Take(MostRewards)) _rewards.Add().Show(reward, InboxLetter.LookOfRewards(isClaimed));
        // A letter with rewards shows either this button or the claimed mark; one without shows
        // neither.
        _claim.SceneObject.SetActive(present != null && !isClaimed);
        _claimed.SetActive(isClaimed);
        // Whether the letter has rewards that were not claimed yet.
        _new.SceneObject.SetActive(!item.read);
        _delete.SceneObject.SetActive(item.read);
        // An unread letter without rewards has nothing to claim or delete, so the row of buttons
        // would be empty.
        _buttons.SetActive(item.read || present != null);
    }
}

/// <summary>A resource that was left over, and the one into which it was converted.</summary>
internal sealed class ConversionWidget : PoolableWidget
{
    private const float Size = 96;
    private WidgetList<RewardWidget> _leftOver = null!, _into = null!;

    /// <param name="faction">The faction of the event from which the resource was left; null for events without a hero.</param>
    public void Show(Reward leftOver, Reward into, string? faction)
    {
        // Both sides share the options, with amounts forced on, so the player can read how much
        // became how much.
        RewardWidget.Options options = new() { AmountVisibility = RewardWidget.Options.AmountVisibilityOptions.AlwaysShowAmount, HideGreenDot = true, FactionId = faction };
        _leftOver.Add().Show(leftOver, options);
        _into.Add().Show(into, options);
    }

    protected override void Build()
    {
        this.AsRow(24).ChildAlignment = Align.MiddleLeft;
        _leftOver = new(this, Row(this, 0), Size, Size);
        Sign("right", "muted+20", this, 56);
        _into = new(this, Row(this, 0), Size, Size);
    }
}
