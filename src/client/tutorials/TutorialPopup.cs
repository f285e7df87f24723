using Engine;
using Engine.Views;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The movements of tutorials' bubbles and arrows. Times are in seconds.</summary>
public static class TutorialPopupSetup
{
    public const float tutorialPopupPartStartDelay = 0.2f, tutorialPopupPartFadeInDelay = 1.5f, tutorialPopupPartFadeInTime = 0.2f;
    public static readonly Curve arrowAppearFade = Curve.Linear(0, 1), arrowAppearCurve = new((0, 0), (0.6f, 1.08f), (1, 1));
}

/// <summary>Shows all parts of a tutorial's step.</summary>
public sealed class TutorialPopup : Behaviour
{
    private const float Edge = 24, PanelEdge = 40, AboveTarget = 176, Slack = 8, NearlyShown = 0.9f, BubbleGap = 12, Breath = 30;
    private const int FramesBetweenTexts = 300;

    private readonly List<TutorialPopupPopup> _popups = [];
    private readonly List<TutorialPopupArrow> _arrowPopups = [];
    private readonly List<TutorialPopupFinger> _fingerPopups = [];
    private Dialog _dialog = null!;
    private HighlightHelper _highlightHelper = null!;
    private TutorialPopupDialogue? _tutorialPopupDialogue;
    private RectTransform _popupTransform = null!;
    private SceneObject _inputBlocker = null!;
    private Button _skip = null!;
    private CanvasGroup _skipFade = null!;
    private Action? _closeButtonCallback;
    private Action<TutorialDialoguePartConfig>? _dialoguePartCompletedCallback;
    private BattleRoom? _room;
    private bool _canClose, _pointsAtElement, _isLeaving;

    /// <summary>Whether the step points at something on the board.</summary>
    internal bool PointsAtBoard => !IsOutOfPlace && _dialog.arrows.Exists(arrow => arrow.TutorialElement is >= TutorialType.OwnUnit or TutorialType.EndTurnButton);

    /// <summary>Whether the step is a conversation, which covers the game.</summary>
    internal bool IsConversation => _dialog.HasValidConversation;

    /// <summary>Whether the element that the step points at can't be reached now.</summary>
    public bool IsOutOfPlace { get; private set; }

    /// <summary>Whether the conversation was removed together with its screen, so that it can't be ended any more.</summary>
    internal bool IsCutShort => _closeButtonCallback != null && _dialog.HasValidConversation && _tutorialPopupDialogue?.IsTalking == false;

    /// <param name="dialogue">The screen that all steps share for their conversations.</param>
    /// <param name="onSkipped">Called when the player skips the whole tutorial.</param>
    public static TutorialPopup Create(KalnTutorialHud hud, Tutorial.TutorialPart step, TutorialPopupDialogue? dialogue, bool isTouchScreen, Action onSkipped)
    {
        var it = Shape.New<TutorialPopup>(step.name, "", hud).Stretch();
        (it._dialog, it._tutorialPopupDialogue) = (step.dialog, dialogue);
        it._pointsAtElement = step.dialog.highlights.Exists(hole => hole.PositionType == TutorialPositionType.TutorialElement)
            || step.dialog.arrows.Exists(arrow => arrow.PositionType == TutorialPositionType.TutorialElement);
        if (step.waitsForItsMoment) it._room = new();
        it._highlightHelper = new(step, it);
        it._inputBlocker = Shape.New<HitArea>("Blocker", "", it).Stretch().SceneObject;
        it._popupTransform = Shape.New<RectTransform>("Bubbles", "", it);
        // The button lies at the end of the text, as the place around the bubble is needed for the game.
        it._skip = At(Shape.New<HitArea>("UI/Tutorial_Skip", "", it._popupTransform), Align.UpperRight, 0, 0, TutorialPopupPopup.SkipWidth, TutorialPopupPopup.FaceSize).SceneObject.Add<Button>();
        it._skipFade = it._skip.SceneObject.Add<CanvasGroup>();
        var line = Picture(Sprite.White, it._skip, Align.MiddleLeft, 0, 0, 3, 84);
        (line.Color, line.KeepAspect) = (Theme.Color("ink/14"), false);
        Sign("fast", "ink/60", it._skip, Align.MiddleCenter, 0, 16, 44);
        Text("UI/Tutorial_Skip", "caption.center", it._skip, Align.MiddleCenter, 0, -26, TutorialPopupPopup.SkipWidth - 12, 32, Align.MiddleCenter).In("ink/60");
        it._skip.Clicked.Add(onSkipped);
        it.BuildPopupsAndArrows(true);
        foreach (var finger in step.dialog.fingers) it._fingerPopups.Add(TutorialPopupFinger.Create(it, finger, isTouchScreen));
        it.SceneObject.SetActive(false);
        return it;
    }

    /// <param name="onClosed">Called when the player has closed the step, or the conversation is over.</param>
    public void Show(Action? onClosed, Action<TutorialDialoguePartConfig>? onLineCompleted)
    {
        var wasActive = SceneObject.ActiveSelf;
        (_closeButtonCallback, _dialoguePartCompletedCallback) = (onClosed, onLineCompleted);
        SceneObject.SetActive(true);
        _highlightHelper.Show();
        foreach (var popup in _popups) popup.Show();
        foreach (var arrow in _arrowPopups) arrow.Show();
        if (!wasActive) StartConversation();
        Refresh();
    }

    public void Hide()
    {
        // The darkness fades, but the text disappears at once.
        if (_highlightHelper.Fraction > NearlyShown) foreach (var popup in _popups) popup.Hide();
        else SceneObject.SetActive(false);
        foreach (var arrow in _arrowPopups) arrow.Hide();
        _skip.SceneObject.SetActive(false);
        _highlightHelper.Hide();
        if (_tutorialPopupDialogue != null) _tutorialPopupDialogue.Hide();
        Refresh();
    }

    /// <summary>Hides the step, and removes it when the darkness is gone.</summary>
    public void Leave()
    {
        _isLeaving = true;
        if (!_highlightHelper.IsHiding) Hide();
        if (!SceneObject.ActiveSelf) Destroy(SceneObject);
    }

    public void EnableCloseButton(bool enable)
    {
        _canClose = enable;
        foreach (var popup in _popups) popup.EnableCloseButton(enable);
    }

    public void SetText(string text) => _popups.FirstOrDefault()?.SetText(text);
    public void AddButton(string text, Action onClick) => _popups.FirstOrDefault()?.AddButton(text, onClick);
    public void SetHighlightPosition(Vector2 position) => _highlightHelper.SetHighlightPosition(position);
    public void SetHighlightSize(Vector2 size) => _highlightHelper.SetHighlightSize(size);
    public void SetHighlightPosition(int index, Vector2 position) => _highlightHelper.SetHighlightPosition(index, position);
    public void SetHighlightSize(int index, Vector2 size) => _highlightHelper.SetHighlightSize(index, size);

    /// <summary>Whether a bubble shows another text than that of its step.</summary>
    public bool HasPartChanged() => _popups.Exists(popup => popup.HasTextChanged());

    protected override void OnFrame() => Refresh();

    private void StartConversation()
    {
        if (_tutorialPopupDialogue == null) return;
        if (_dialog.HasValidConversation) _tutorialPopupDialogue.Show(_dialog.GetConversation(), _dialog.conversationTheme, Close, _dialoguePartCompletedCallback);
        else _tutorialPopupDialogue.Hide();
    }

    /// <summary>Calls the callback, but only once for each time that the step is shown.</summary>
    private void Close()
    {
        var callback = _closeButtonCallback;
        _closeButtonCallback = null;
        callback?.Invoke();
    }

    private void Refresh()
    {
        if (SceneObject == null) return;
        if (SceneObject.ActiveSelf)
        {
            var restart = _highlightHelper.DetectChanges();
            if (restart)
            {
                StartConversation();
                Show(_closeButtonCallback, _dialoguePartCompletedCallback);
            }
            BuildPopupsAndArrows(restart);
            if (Clock.Frame % FramesBetweenTexts == 0 && !_highlightHelper.IsHiding && HasPartChanged())
                for (var i = 0; i < _popups.Count; i++) _popups[i].SetPart(i);
        }
        foreach (var arrow in _arrowPopups) arrow.UpdateArrow();
        _highlightHelper.Update();
        Arrange();
        // The screen is only blocked while the step's button can be pressed.
        _inputBlocker.SetActive(_dialog.closeButton && !IsOutOfPlace && !_highlightHelper.IsHiding && _popups is [.., { SceneObject.ActiveSelf: true }]);
        if (!_highlightHelper.HideIsDone()) return;
        SceneObject.SetActive(false);
        if (_isLeaving) Destroy(SceneObject);
    }

    private void BuildPopupsAndArrows(bool anew)
    {
        if (anew || _popups.Count != _dialog.parts.Count)
        {
            foreach (var popup in _popups) Destroy(popup.SceneObject);
            _popups.Clear();
            for (var i = 0; i < _dialog.parts.Count; i++) _popups.Add(TutorialPopupPopup.Create(_popupTransform, _dialog, Close, i, _room != null));
            EnableCloseButton(_canClose);
            _skip.Transform.SiblingIndex = int.MaxValue;
        }
        if (!anew && _arrowPopups.Count == _dialog.arrows.Count && _arrowPopups.Zip(_dialog.arrows).All(it => it.First.GetIcon() == it.Second.icon)) return;
        foreach (var arrow in _arrowPopups) Destroy(arrow.SceneObject);
        _arrowPopups.Clear();
        foreach (var arrow in _dialog.arrows) _arrowPopups.Add(TutorialPopupArrow.Create(this, arrow, _highlightHelper));
    }

    /// <summary>Puts the bubbles below each other and beside the step's element: above it in the lower half of the window, below it in the upper one.</summary>
    private void Arrange()
    {
        var height = 0f;
        foreach (var popup in _popups)
        {
            popup.RectTransform.AnchoredPosition = new(0, -height);
            height += popup.RectTransform.SizeDelta.Y + BubbleGap;
        }
        _popupTransform.SizeDelta = new(_popups.Select(it => it.RectTransform.SizeDelta.X).DefaultIfEmpty(TutorialPopupPopup.Width).Max(), height);
        _skip.SceneObject.SetActive(_popups.Count > 0 && !_dialog.closeButton && !_highlightHelper.IsHiding);
        if (_popups.Count > 0)
        {
            _skip.RectTransform.AnchoredPosition = new(0, (TutorialPopupPopup.FaceSize - _popups[0].RectTransform.SizeDelta.Y) / 2);
            // The skip button fades in together with its bubble.
            if (_skipFade.Alpha != _popups[0].Alpha) _skipFade.Alpha = _popups[0].Alpha;
        }
        var (place, anchors) = (_dialog.position, _dialog.anchors);
        var (pivot, targets) = (anchors, FindTargets());
        // The text is hidden while its element can't be seen.
        IsOutOfPlace = _pointsAtElement ? targets.Count == 0 : IsBoardRaised();
        _popupTransform.SceneObject.SetActive(!IsOutOfPlace);
        if (_room != null)
        {
            if (!IsOutOfPlace) PlaceInBattle(_room, targets);
            return;
        }
        if (anchors == new Vector2(0.5f) && targets is [var target, ..])
        {
            pivot = new(0.5f, target.Center.Y < 0 ? 0 : 1);
            var half = MathF.Max(0, RectTransform.Rect.Width / 2 - TutorialPopupPopup.Width / 2 - Edge);
            place += new Vector2(Math.Clamp(target.Center.X, -half, half), target.Center.Y < 0 ? target.Max.Y + AboveTarget : target.Y - AboveTarget);
        }
        var at = RectTransform.Rect.Min + RectTransform.Rect.Size * anchors + place - pivot * _popupTransform.SizeDelta;
        place.Y += FindWayOverPanel(at) ?? FindWayAround(targets, at);
        // The element may pulse, but the text stands still. Each movement would have it drawn again.
        if (_popupTransform.Pivot == pivot && _popupTransform.AnchorMin == anchors && (_popupTransform.AnchoredPosition - place).Length() < Slack) return;
        (_popupTransform.Pivot, _popupTransform.AnchorMin, _popupTransform.AnchorMax, _popupTransform.AnchoredPosition) = (pivot, anchors, anchors, place);
    }

    private void PlaceInBattle(BattleRoom room, List<Rect> targets)
    {
        var (window, all) = (RectTransform.Rect, RectTransform.OnScreen());
        var scale = all.Width / Math.Max(1, window.Width);
        var size = _popupTransform.SizeDelta - new Vector2(0, BubbleGap);
        var at = room.Find(size * scale, scale, targets.ConvertAll(it => new Rect(all.Center + (it.Min - new Vector2(Breath)) * scale, (it.Size + new Vector2(2 * Breath)) * scale)));
        (_popupTransform.Pivot, _popupTransform.AnchorMin, _popupTransform.AnchorMax) = (Vector2.Zero, Vector2.Zero, Vector2.Zero);
        _popupTransform.AnchoredPosition = (at - all.Min) / scale - new Vector2(0, BubbleGap);
    }

    /// <summary>Whether the units are still being deployed: there is no room above the board then, and it is too early for texts about the battle.</summary>
    private static bool IsBoardRaised() => SceneObject.FindAll<KalnGameHud>().FirstOrDefault() is { Deploying: true };

    /// <summary>Returns the places of the element that the step points at, and then of the others that the text is about.</summary>
    private List<Rect> FindTargets()
    {
        List<Rect> found = [];
        foreach (var it in _highlightHelper.GetHightlights())
            if (it.PositionType == TutorialPositionType.TutorialElement && _highlightHelper.GetPlace(it.TutorialElement, it.TutorialElementDynamicId) is { } place) found.Add(place);
        foreach (var arrow in _arrowPopups)
            if (arrow.Surrounded is { } place) found.Add(place);
        return found;
    }

    /// <summary>Returns the way up to a place above the element's panel, as all of a panel is read except for its edge; null without a panel or without enough room.</summary>
    private float? FindWayOverPanel(Vector2 at)
    {
        if (_dialog.arrows.Find(it => it.PositionType == TutorialPositionType.TutorialElement) is not { } arrow) return null;
        if (_highlightHelper.GetPlaceOfPanel(arrow.TutorialElement, arrow.TutorialElementDynamicId) is not { } panel) return null;
        var room = RectTransform.Rect.Max.Y - panel.Max.Y - (_popupTransform.SizeDelta.Y - BubbleGap);
        // A narrow strip above the panel is enough.
        return room >= Slack - PanelEdge ? panel.Max.Y + (room >= Slack ? MathF.Min(Edge, room / 2) : room - Slack) - BubbleGap - at.Y : null;
    }

    /// <summary>Returns the way to a place where the text covers none of the step's elements and stays within the window.</summary>
    /// <param name="at">The lower left corner of the text without that way.</param>
    /// <returns>The distance by which the text has to move up.</returns>
    private float FindWayAround(List<Rect> targets, Vector2 at)
    {
        var (size, window) = (_popupTransform.SizeDelta, RectTransform.Rect);
        var best = Within(at.Y);
        foreach (var target in targets)
            foreach (var other in (ReadOnlySpan<float>)[Within(target.Max.Y + Edge), Within(target.Y - Edge - size.Y)])
                if (Covered(other) < Covered(best)) best = other;
        return best - at.Y;

        float Within(float y) => Math.Max(window.Y + Edge, Math.Min(y, window.Max.Y - Edge - size.Y));
        float Covered(float y) => targets.Sum(it => Shared(it.X, it.Max.X, at.X, at.X + size.X) * Shared(it.Y, it.Max.Y, y, y + size.Y));
        static float Shared(float from, float to, float otherFrom, float otherTo) => MathF.Max(0, MathF.Min(to, otherTo) - MathF.Max(from, otherFrom));
    }
}

/// <summary>One text bubble of a step.</summary>
public sealed class TutorialPopupPopup : Behaviour, IOverBoard
{
    public const float Width = 820;
    internal const float FaceSize = 128, SkipWidth = 116;
    private const float Padding = 30, ButtonHeight = 88;

    /// <summary>The width of the bubble in battles. Below the board of an upright window there is room for two long lines, but not for three short ones.</summary>
    private const float InBattle = 1044;

    private TextLabel _message = null!;
    private Button _closeButton = null!;
    private Image _bubble = null!;
    private RectTransform _iconArea = null!, _buttonArea = null!, _connector = null!;
    private CanvasGroup _canvasGroup = null!;
    private readonly List<(ImageFromAssetBundle Picture, AssetReference<Sprite> Speaker)> _faces = [];
    private Dialog _dialog = null!;
    private int _part;
    private double _startTime;
    private string? _overrideText;
    private string _shown = "";
    private bool _isInBattle;

    private float Across => _isInBattle && !BattleShape.IsWide ? InBattle : Width;
    private DialogPart? Part => _part < _dialog.parts.Count ? _dialog.parts[_part] : null;
    private bool IsLast => _part == _dialog.parts.Count - 1;

    public static TutorialPopupPopup Create(EngineObject parent, Dialog dialog, Action onClosed, int part, bool isInBattle)
    {
        var it = At(Shape.New<TutorialPopupPopup>($"Bubble{part}", "", parent), Align.UpperCenter, 0, 0, Width, 100);
        (it._dialog, it._part, it._isInBattle) = (dialog, part, isInBattle);
        it._canvasGroup = it.SceneObject.Add<CanvasGroup>();
        it._bubble = Panel("bubble.speech", it, Align.UpperRight, 0, 0, Width, 100);
        it._connector = Panel("bubble.speech", it._bubble, Align.UpperLeft, 90, 18, 40, 30).RectTransform;
        // The bubble catches touches, so that they do not reach the hidden controls below it.
        foreach (var picture in it.GetInChildren<Image>(true)) picture.RaycastTarget = true;
        it._message = Text("", "body", it._bubble, Align.UpperLeft, Padding, -Padding + 6, 100, 40).In("ink");
        (it._message.FontSize, it._message.Wrap, it._message.Alignment) = (36, true, Align.UpperLeft);
        it._iconArea = At(Shape.New<RectTransform>("Icons", "", it), Align.UpperLeft, 0, 0, FaceSize, FaceSize);
        var buttons = At(Row(it._bubble, 12), Align.LowerRight, -20, 16, 300, ButtonHeight);
        (buttons.ChildAlignment, it._buttonArea) = (Align.MiddleRight, buttons.RectTransform);
        it._closeButton = Act(KalnLocalization.Ui.Button_OK, "button.primary", it._buttonArea, onClosed);
        it._closeButton.Size(220, ButtonHeight);
        foreach (var icon in it.Part?.iconPrefabs ?? []) it.AddIcon(icon);
        it.UpdateText();
        it.ResetStartTime();
        return it;
    }

    public void Show()
    {
        SceneObject.SetActive(true);
        ResetStartTime();
    }

    public void Hide() => SceneObject.SetActive(false);
    public float Alpha => _canvasGroup.Alpha;
    Rect? IOverBoard.Place => _isInBattle && ActiveAndEnabled ? RectTransform.OnScreen() : null;
    public void EnableCloseButton(bool enable) => _closeButton.Interactable = enable;
    public void ResetStartTime() => (_startTime, _canvasGroup.Alpha) = (Clock.RealNow, 0);

    public bool HasTextChanged() => _message.Text != (_overrideText ?? Part?.text ?? "");

    public void SetText(string text)
    {
        _overrideText = text;
        UpdateText();
    }

    /// <param name="index">The index of the text that the bubble shows.</param>
    public void SetPart(int index)
    {
        _part = index;
        UpdateText();
    }

    public void AddButton(string text, Action onClick)
    {
        Act(text, "button", _buttonArea, onClick).Size(220, ButtonHeight);
        Fit();
    }

    public void UpdateText()
    {
        _message.Say(() => _overrideText ?? Part?.GetDialogText() ?? "");
        SceneObject.SetActive(_message.Text.Length > 0);
        Fit();
    }

    protected override void OnFrame()
    {
        // The bubble is fitted again after a change of the language or of the window.
        if (_message.Text != _shown || RectTransform.SizeDelta.X != Across) Fit();
        // The bubbles appear one after the other.
        var elapsed = Clock.RealNow - _startTime - TutorialPopupSetup.tutorialPopupPartStartDelay - TutorialPopupSetup.tutorialPopupPartFadeInDelay * _part;
        var alpha = (float)Math.Clamp(elapsed / TutorialPopupSetup.tutorialPopupPartFadeInTime, 0, 1);
        if (_canvasGroup.Alpha == alpha) return;
        _canvasGroup.Alpha = alpha;
        var size = 0.9f + 0.1f * MathF.Sin(alpha * MathF.PI / 2);
        RectTransform.LocalScale = new(size, size, 1);
    }

    /// <summary>Adds a picture below the existing ones.</summary>
    public void AddIcon(AssetReference<Sprite> icon)
    {
        var face = Picture(null, _iconArea, Align.UpperLeft, 0, -_faces.Count * (FaceSize + 8), FaceSize, FaceSize).SceneObject.Add<ImageFromAssetBundle>();
        face.Show(icon);
        Shape.New<Image>("Frame", "frame.highlight", face).Stretch(-4, -4, -4, -4).RaycastTarget = false;
        _faces.Add((face, icon));
        Fit();
    }

    /// <summary>If the speaker does not take part in the battle, one of the player's heroes there takes his place.</summary>
    protected override void OnEnabled()
    {
        if (!_isInBattle || SceneObject.FindAll<KalnMainView>().FirstOrDefault() is not { GameViews: { } views }) return;
        List<string> heroes = [.. views.GetAllUnitViews().Where(it => it.IsFriend && it.Traits?.Contains(KalnBattle.UnitTrait.Summon) != true && !it.IsDowned()).Select(it => KalnBattle.UnitNamingConventions.GetUnitIdWithoutLevel(it.UnitId))];
        foreach (var (face, speaker) in _faces)
            if (heroes.Count > 0 && !heroes.Exists(it => speaker.guid == "portrait:" + it))
                face.Show(new() { guid = "portrait:" + heroes[0] });
    }

    /// <summary>Fits the bubble's height to its text.</summary>
    private void Fit()
    {
        _shown = _message.Text;
        var icons = _faces.Count;
        var width = icons > 0 ? Across - FaceSize - 16 : Across;
        // The first bubble has the skip button at its end.
        var words = width - (_part == 0 && !_dialog.closeButton ? Padding * 1.5f + SkipWidth : Padding * 2);
        var text = _message.PreferredFor(_shown, words).Y + 8;
        _closeButton.SceneObject.SetActive(IsLast && _dialog.closeButton);
        var buttons = _buttonArea.Any(it => ((Transform)it).SceneObject.ActiveSelf);
        var height = MathF.Max(text + Padding * 2 - 12 + (buttons ? ButtonHeight + 8 : 0), icons > 0 ? FaceSize : 0);
        // A single line is centred beside the face.
        _message.RectTransform.AnchoredPosition = new(Padding, buttons ? 6 - Padding : (text - height) / 2);
        _message.RectTransform.SizeDelta = new(words, text);
        _bubble.RectTransform.SizeDelta = new(width, height);
        RectTransform.SizeDelta = new(Across, MathF.Max(height, icons * (FaceSize + 8)));
        _connector.SceneObject.SetActive(_part > 0 && Part != null);
        _connector.AnchoredPosition = new(_part % 2 == 1 ? 110 : width - 110, 18);
    }
}

/// <summary>Points at a place, or surrounds a control, so that neither it nor its neighbours are covered.</summary>
public sealed class TutorialPopupArrow : Behaviour
{
    private const float Size = 130, DefaultSize = 200, SlideBy = 100, FadeSpeed = 12, Gap = 8, Swing = 60, SwingOfControl = 8, SwingSeconds = 1.3f, Breath = 0.16f, OfUnit = 4.1f, OfTile = 10;

    private TutorialArrow _tutorialArrow = null!;
    private HighlightHelper _highlightHelper = null!;
    private CanvasGroup _group = null!;
    private RectTransform _picture = null!;
    private TutorialArrow.Icon _cachedArrowIcon;
    private float _cachedAppearDuration = -1, _cachedAppearDelay = -1, _timeUntilAppear, _secondsThere;
    private bool _hiding, _isHidden, _surrounds, _isOnBoard;

    public static TutorialPopupArrow Create(EngineObject parent, TutorialArrow arrow, HighlightHelper highlightHelper)
    {
        var it = At(Shape.New<TutorialPopupArrow>("Arrow", "", parent), Align.MiddleCenter, 0, 0, Size, Size);
        (it._tutorialArrow, it._highlightHelper, it._cachedArrowIcon) = (arrow, highlightHelper, arrow.icon);
        it._group = it.SceneObject.Add<CanvasGroup>();
        (it._group.BlocksRaycasts, it._group.Alpha) = (false, 0);
        if (arrow.PositionType == TutorialPositionType.TutorialElement)
        {
            var isControl = arrow.TutorialElement is < TutorialType.OwnUnit or TutorialType.IdleEndTurnButton or TutorialType.AbilityToChoose;
            (it._surrounds, it._isOnBoard) = (true, !isControl);
            it._picture = Shape.New<Image>("Picture", isControl ? "frame.lesson" : "ring.lesson", it).Stretch().RectTransform;
            // A dark edge is needed, as gold alone can't be seen on sand and on golden armour.
            Shape.New<Image>("Edge", isControl ? "frame.lesson.edge" : "ring.lesson.edge", it._picture).Stretch(-5, -5, -5, -5);
            if (isControl) return it;
            // The mark lies below bars and forecasts, so that they can be read.
            var below = it.SceneObject.Add<Canvas>();
            (below.OverrideSorting, below.SortingOrder) = (true, KalnUnitHudsContainer.Order - 1);
            return it;
        }
        var size = arrow.icon == TutorialArrow.Icon.SmallArrow ? Size * 0.6f : Size;
        var sign = arrow.icon == TutorialArrow.Icon.Hand ? "hand" : "up";
        it._picture = At(Shape.New<RectTransform>("Picture", "", it), Align.MiddleCenter, 0, 0, size, size);
        Light("gold/80", it._picture, Align.MiddleCenter, 0, 0, size * 2.2f, size * 2.2f);
        Sign(sign, "ink", it._picture, Align.MiddleCenter, 0, -2, size * 1.14f).RaycastTarget = false;
        Sign(sign, "gold", it._picture, Align.MiddleCenter, 0, 0, size).RaycastTarget = false;
        if (!arrow.overwriteSorting) return it;
        var canvas = it.SceneObject.Add<Canvas>();
        (canvas.OverrideSorting, canvas.SortingOrder) = (true, arrow.sortingOrder);
        return it;
    }

    /// <summary>The place of the surrounded control, from the middle of the window; null while it can't be seen.</summary>
    internal Rect? Surrounded => _surrounds && !_isHidden ? new(RectTransform.AnchoredPosition - RectTransform.SizeDelta / 2, RectTransform.SizeDelta) : null;

    public TutorialArrow.Icon GetIcon() => _cachedArrowIcon;
    public bool HideIsDone() => _hiding && _group.Alpha <= 0;

    public void Show()
    {
        _hiding = false;
        ResetTime();
    }

    public void Hide() => _hiding = true;
    public void ResetTime() => _timeUntilAppear = _cachedAppearDelay + _cachedAppearDuration;

    /// <summary>The arrow only moves to and fro after it has appeared.</summary>
    public void UpdateTimer()
    {
        _timeUntilAppear = MathF.Max(0, _timeUntilAppear - Clock.RealDelta);
        _secondsThere = _timeUntilAppear > 0 ? 0 : _secondsThere + Clock.RealDelta;
    }

    /// <summary>Returns a place counted from the lower left corner.</summary>
    public static Vector2 GetScreenPosition(Vector2 position, Vector2 anchors, Vector2 screenSize) => screenSize * anchors + position;

    /// <summary>Has to be called once a frame.</summary>
    public void UpdateArrow()
    {
        if ((_cachedAppearDelay, _cachedAppearDuration) != (_tutorialArrow.appearDelay, _tutorialArrow.appearDuration))
        {
            (_cachedAppearDelay, _cachedAppearDuration) = (_tutorialArrow.appearDelay, _tutorialArrow.appearDuration);
            ResetTime();
        }
        UpdateTimer();
        var share = _timeUntilAppear <= 0 ? 1 : _timeUntilAppear > _cachedAppearDuration ? 0 : 1 - _timeUntilAppear / _cachedAppearDuration;
        _isHidden = !TryPlace();
        _group.Alpha = _isHidden ? 0 : _hiding ? MathF.Max(0, _group.Alpha - FadeSpeed * Clock.RealDelta) : TutorialPopupSetup.arrowAppearFade.At(share);
        // Around a control there are others, which the frame must not cover.
        var way = (1 - TutorialPopupSetup.arrowAppearCurve.At(share)) * (_surrounds && !_isOnBoard ? SwingOfControl : SlideBy);
        // The arrow appears along its own direction, and a frame closes in from all sides.
        if (!_surrounds)
        {
            _picture.AnchoredPosition = new(0, -way);
            _picture.Breathe(_secondsThere > 0 ? Breath : 0);
        }
        else if (!_isHidden)
        {
            var swing = _secondsThere < SwingSeconds ? 0 : MathF.Pow(1 - _secondsThere / SwingSeconds % 1, 4);
            _picture.SizeDelta = new(2 * (way + (_isOnBoard ? Swing : SwingOfControl) * swing));
        }
    }

    /// <returns>Whether there is an element to point at.</returns>
    private bool TryPlace()
    {
        var (position, anchors, rotation) = (_tutorialArrow.position, _tutorialArrow.anchors, _tutorialArrow.rotation);
        if (_tutorialArrow.PositionType == TutorialPositionType.TutorialElement)
        {
            if (_highlightHelper.GetPlace(_tutorialArrow.TutorialElement, _tutorialArrow.TutorialElementDynamicId) is not { } place) return false;
            RectTransform.SizeDelta = _isOnBoard ? new(place.Height * (TutorialElement.IsTile(_tutorialArrow.TutorialElement) ? OfTile : OfUnit)) : place.Size + new Vector2(2 * Gap);
            (anchors, position) = (new(0.5f), place.Center + new Vector2(0, _isOnBoard && !TutorialElement.IsTile(_tutorialArrow.TutorialElement) ? place.Height / 2 : 0) + _tutorialArrow.PositionOffset);
        }
        else if (_tutorialArrow.anchorToHighlight && _highlightHelper.GetHightlights() is { Count: > 0 } all)
        {
            var on = all[Math.Clamp(_tutorialArrow.anchorHighlightIndex, 0, all.Count - 1)];
            (anchors, position) = (on.anchors, on.position + position);
        }
        if (_tutorialArrow.separateArrowStart)
        {
            var window = SceneObject.GetInParents<Canvas>()!.RectTransform.Rect.Size;
            var way = GetScreenPosition(position, anchors, window) - GetScreenPosition(_tutorialArrow.arrowStartPosition, _tutorialArrow.arrowStartAnchor, window);
            if (way.Length() > 1e-5f)
            {
                rotation = MathF.Atan2(-way.X, way.Y) * 180 / MathF.PI;
                position -= Vector2.Normalize(way) * _tutorialArrow.offsetAlongAxis;
            }
            else rotation = 0;
        }
        var rect = RectTransform;
        (rect.AnchorMin, rect.AnchorMax, rect.AnchoredPosition) = (anchors, anchors, position);
        if (!_surrounds) rect.LocalScale = new(_tutorialArrow.size.X / DefaultSize, _tutorialArrow.size.Y / DefaultSize, 1);
        rect.LocalAngles = new(0, 0, rotation);
        return true;
    }
}

/// <summary>Shows how to swipe, again and again.</summary>
public sealed class TutorialPopupFinger : Behaviour
{
    private const float Size = 130;

    private TutorialFinger _tutorialFinger = null!;
    private CanvasGroup _arrowCanvasGroup = null!;
    private double _startTime;
    private float _appearDelay;

    /// <param name="isTouchScreen">Whether a finger is shown; otherwise it is a pointer.</param>
    public static TutorialPopupFinger Create(EngineObject parent, TutorialFinger finger, bool isTouchScreen)
    {
        var it = At(Shape.New<TutorialPopupFinger>("Finger", "", parent), Align.MiddleCenter, 0, 0, Size, Size);
        (it._tutorialFinger, it._appearDelay) = (finger, finger.appearDelay);
        it._arrowCanvasGroup = it.SceneObject.Add<CanvasGroup>();
        (it._arrowCanvasGroup.BlocksRaycasts, it._arrowCanvasGroup.Alpha) = (false, 0);
        var sign = isTouchScreen ? "hand" : "pointer";
        Sign(sign, "ink", it, Align.MiddleCenter, 0, -2, Size * 1.14f).RaycastTarget = false;
        Sign(sign, "white", it, Align.MiddleCenter, 0, 0, Size).RaycastTarget = false;
        return it;
    }

    protected override void OnFrame()
    {
        if (_appearDelay > 0)
        {
            _appearDelay -= Clock.RealDelta;
            return;
        }
        var (it, time) = (_tutorialFinger, (float)Math.Min(1000, Clock.RealNow - _startTime - _tutorialFinger.animPauseDuration));
        if (time >= it.animVisibleDuration) _startTime = Clock.RealNow;
        _arrowCanvasGroup.Alpha = time < 0 || time >= it.animVisibleDuration ? 0 : Math.Clamp(MathF.Min(time, it.animVisibleDuration - time) / it.animFadeDuration, 0, 1);
        RectTransform.AnchoredPosition = Vector2.Lerp(it.startPosition, it.endPosition, Math.Clamp(time / it.animVisibleDuration, 0, 1));
    }
}
