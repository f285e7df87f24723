/*
 * Lets the player choose a picture and a frame on two tabs and edit the name beside a large
 * preview. Create builds the controls, and Show stores the starting look and the callback that
 * Load, the tap handlers and Confirm read, so it has to come before them. Load fills the list of
 * one tab. A tap moves the mark, changes _selected and refreshes the preview. Both tabs write to
 * the same _selected, so a choice on one is kept while the other is shown, and Confirm hands over
 * the two together.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The choice of the player's picture, frame and name.</summary>
public sealed class PlayerProfilePopup_AvatarEdit : AProfileEditPanel
{
    /// <summary>
    /// Has to match the order of the titles that Create passes to Build. The methods that take a
    /// tab treat every other index as the frames.
    /// </summary>
    private const int AvatarTabIndex = 0;
    private const float Cell = 178, LargeFace = 350, WordsWidth = 600, LeastWordsWidth = 380;

    /// <summary>
    /// Holds the entries of the loaded tab by picture or frame id. Load empties it, so an id of the
    /// other tab normally has no entry here.
    /// </summary>
    private readonly Dictionary<string, PlayerAvatarWidget> _widgets = [];
    private RectTransform _face = null!;
    private PlayerNameEditWidget _playerName = null!;
    private PlayerGuildWidget _guild = null!;
    /// <summary>
    /// Null until ShowPreview needs it, and again after each Load, so that the next preview takes a
    /// new widget from the pool.
    /// </summary>
    private PlayerAvatarWidget? _preview;
    /// <summary>
    /// _current is assigned only in Show and decides which entry is marked as the one in use, while
    /// taps change _selected.
    /// </summary>
    private AvatarData _current, _selected;
    private Action<AvatarData> _onConfirm = null!;

    /// <summary>Whether only a picture is chosen for another popup, where none is locked.</summary>
    private bool _onlyAvatars;

    /// <summary>
    /// A picture counts only when its state is exactly Unlocked, so Locked and ComingSoon both give
    /// false. Frames have just a yes or no. A missing id is looked up as an empty one.
    /// </summary>
    protected override bool IsChoiceUnlocked(int tab) =>
        tab == AvatarTabIndex ? Progression.IsAvatarUnlocked(_selected.AvatarId ?? "") == AvatarUnlockType.Unlocked : Progression.IsFrameUnlocked(_selected.FrameId ?? "");

    /// <param name="preview">The place of the large picture and the name.</param>
    public static PlayerProfilePopup_AvatarEdit Create(
        EngineObject parent, RectTransform preview, UserProgression player, IViewCommandExecutor commands, IFlyoutManager? flyouts, IWidgetOwner screen)
    {
        var sheet = Stack(parent, 16, "sheet");
        sheet.Padding = new(24, 24, 24, 24);
        var it = sheet.SceneObject.Add<PlayerProfilePopup_AvatarEdit>();
        var about = Row(preview, 28);
        about.ChildAlignment = Align.MiddleCenter;
        // The place is 40 higher than the face: 350 wide and 390 high.
        var place = Shape.New<RectTransform>("Large", "", about).Size(LargeFace, LargeFace + 40);
        Light("gold/45", place, Align.MiddleCenter, 0, 0, 900, 900, "rays").Spin(4);
        it._face = Slot("Face", place, Align.MiddleCenter, 0, 0, LargeFace, LargeFace);
        var beside = Stack(about, 16);
        var name = Shape.New<KalnPlayerNameInputField>("Name", "input", beside).Size(WordsWidth, 96);
        // In a window that is nearly square it shares the width with the face.
        name.Get<LayoutElement>()!.MinWidth = LeastWordsWidth;
        name.Label.Style("heading").Alignment = Align.MiddleCenter;
        Sign("edit", "cyan", name, Align.MiddleRight, -22, 0, 44);
        it._playerName = PlayerNameEditWidget.Create(name);
        it._playerName.Init(player.playerProgression, commands, verifyOnEndEditing: true);
        it._playerName.ChangeEditable(true);
        // The order of the titles sets the tab numbers, pictures 0 and frames 1, on which
        // AvatarTabIndex and CountNews depend.
        it.Build(player, flyouts, screen, ["UI/PlayerProfilePopup_Avatars", "UI/PlayerProfilePopup_Frames"], Cell, null);
        it._guild = it.WidgetPool.GetInstance(it.GuiId, it.WidgetPool.GetTemplate<PlayerGuildWidget>(), beside.Transform);
        return it;
    }

    /// <summary>
    /// The selection starts as the given look, so confirming without a tap returns what the caller
    /// passed in. The fields are set before Open, because filling a tab reads them.
    /// </summary>
    public void Show(bool onlyAvatars, AvatarData avatar, GuildState? guildState, Action<AvatarData> onConfirm, Action onCancel)
    {
        (_onlyAvatars, _current, _selected, _onConfirm) = (onlyAvatars, avatar, avatar, onConfirm);
        _playerName.Show();
        _guild.Show(guildState);
        Open(onCancel);
    }

    protected override void Load(int tab)
    {
        _widgets.Clear();
        _preview = null;
        if (tab == AvatarTabIndex)
        {
            // Sorts by the numeric value of the state, highest first. The sort is stable, so
            // pictures with the same state keep the order of GetAllAvatars. ComingSoon pictures
            // get no entry, and the pattern also keeps the state for LoadAvatar.
            foreach (var avatar in Progression.GetAllAvatars().OrderByDescending(avatar => Progression.IsAvatarUnlocked(avatar.avatarId)))
                if (Progression.IsAvatarUnlocked(avatar.avatarId) is not AvatarUnlockType.ComingSoon and var state) LoadAvatar(avatar.avatarId, state);
            // Comes after the entries, because the preview marks the selected picture as seen and
            // refreshes the dot on its entry.
            ShowPreviewAvatar();
        }
        else
        {
            // True sorts above false, so unlocked frames come first. Locked ones stay in the list,
            // unlike the pictures that are coming soon.
            foreach (var frame in KalnVisuals.GetAllFrameIds().OrderByDescending(Progression.IsFrameUnlocked)) LoadFrame(frame);
            ShowPreviewAvatarFrame();
        }
    }

    protected override void Confirm() => _onConfirm(_selected);

    /// <summary>
    /// Marks everything of a tab at once, while the overload with a key marks a single id.
    /// </summary>
    protected override void MarkAsSeen(int tab)
    {
        if (tab == AvatarTabIndex) Progression.TryMarkAvatarsAsSeen();
        else Progression.TryMarkAvatarFramesAsSeen(KalnVisuals.GetAllFrameIds());
    }

    protected override void CountNews()
    {
        Tabs.Count(0, Player.ImprovementCalculator.GetForPlayerProfileAvatars().amount);
        Tabs.Count(1, Player.ImprovementCalculator.GetForPlayerProfileAvatarFrames().amount);
    }

    /// <summary>
    /// Each picture is shown in the default frame, so that the entries differ only by picture. A
    /// Locked one appears locked only when _onlyAvatars is false.
    /// </summary>
    private void LoadAvatar(string id, AvatarUnlockType state)
    {
        var widget = Add(id);
        widget.Show(
            new(id, AvatarData.DEFAULT_FRAME), id == _selected.AvatarId, state == AvatarUnlockType.Locked && !_onlyAvatars, _ => HandleSelectAvatar(id), true,
            canCheatUnlock: Player.FeatureUnlocker.IsCheatModeEnabled(), onUpdateGreenDot: () => Player.ImprovementCalculator.GetForPlayerProfileAvatar(id));
        widget.ChangeCurrent(id == _current.AvatarId);
    }

    /// <summary>
    /// The empty picture id goes with isOnlyFrame, as the entry stands for a frame alone.
    /// </summary>
    private void LoadFrame(string id)
    {
        var widget = Add(id);
        widget.Show(
            new("", id), id == _selected.FrameId, !Progression.IsFrameUnlocked(id) && !_onlyAvatars, _ => HandleSelectFrame(id), true,
            canCheatUnlock: Player.FeatureUnlocker.IsCheatModeEnabled(), isOnlyFrame: true, onUpdateGreenDot: () => Player.ImprovementCalculator.GetForPlayerProfileAvatarFrame(id));
        widget.ChangeCurrent(id == _current.FrameId);
    }

    /// <summary>
    /// Registers the entry under its id before it is shown. A second entry with the same id would
    /// replace the first in the lookup.
    /// </summary>
    private PlayerAvatarWidget Add(string id) => _widgets[id] = new WidgetList<PlayerAvatarWidget>(this, List, Cell, Cell).Add();

    /// <summary>
    /// Select needs the old id, so it runs before _selected changes. Going from "a" to "b" unmarks
    /// "a", marks "b" and then previews "b".
    /// </summary>
    private void HandleSelectAvatar(string id)
    {
        Select(_selected.AvatarId, id);
        _selected.AvatarId = id;
        ShowPreviewAvatar();
        LeadOn();
    }

    private void HandleSelectFrame(string id)
    {
        Select(_selected.FrameId, id);
        _selected.FrameId = id;
        ShowPreviewAvatarFrame();
        LeadOn();
    }

    /// <summary>
    /// The old entry may be missing, for example when no id was set or its picture is coming soon.
    /// The new one must be loaded, since the indexer throws otherwise. For equal ids the mark goes
    /// off and on again, and so stays.
    /// </summary>
    private void Select(string? before, string now)
    {
        if (_widgets.GetValueOrDefault(before ?? "") is { } old) old.ChangeSelection(false);
        _widgets[now].ChangeSelection(true);
    }

    private void ShowPreviewAvatar()
    {
        var id = _selected.AvatarId ?? "";
        var (config, state) = (Progression.GetAvatarConfig(id), Progression.IsAvatarUnlocked(id));
        // Without a config the title gets no value and counts as not premium, and the description
        // is null, as a null condition matches neither constant.
        Describe(
            state == AvatarUnlockType.Unlocked, title => KalnLocalization.Ui.AvatarTitle(title, id, config?.value, config?.IsPremium() == true),
            // Other conditions have no text, so that the description is hidden instead of showing that of the previous picture.
            config?.condition is not (PlayerProgression.CONDITION_HAS_UNIT or PlayerProgression.CONDITION_REWARDED) ? null : text => KalnLocalization.Ui.AvatarDescription(text, config, state == AvatarUnlockType.Unlocked));
        MarkAsSeen(AvatarData.AVATAR_SEEN_KEY, id);
        ShowPreview();
    }

    private void ShowPreviewAvatarFrame()
    {
        var id = _selected.FrameId ?? "";
        Describe(Progression.IsFrameUnlocked(id), title => title.Show(PlayerAvatarWidget.AvatarFrameToolTipTitleTerm(id)), text => KalnLocalization.Tooltips.PlayerAvatarFrame_Unavailable(text, id));
        MarkAsSeen(AvatarData.FRAME_SEEN_KEY, id);
        ShowPreview();
    }

    /// <summary>
    /// Marks first and refreshes afterwards, so that the dot on the entry and the counts on the
    /// tabs are worked out from the new state. An id without an entry still updates the counts.
    /// </summary>
    private void MarkAsSeen(string key, string id)
    {
        Progression.TryMarkAvatarDataAsSeen(key, id);
        if (_widgets.GetValueOrDefault(id) is { } seen) seen.RefreshGreenDot();
        CountNews();
    }

    /// <summary>
    /// Later taps on the same tab reuse the widget. It gets the whole selection, so a new frame is
    /// seen around the chosen picture.
    /// </summary>
    private void ShowPreview()
    {
        if (_preview == null) _preview = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<PlayerAvatarWidget>(LargeFace, LargeFace), _face);
        _preview.Show(_selected);
    }
}
