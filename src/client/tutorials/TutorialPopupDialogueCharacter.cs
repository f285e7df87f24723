/*
 * Plays a single line of a conversation as a pooled widget: picture, optional background and
 * speech bubbles move and fade as one. Show has to come first, as the layout, the taps and the
 * picture all read the line it stores. From there the state runs from Showing over Shown and
 * Hiding to Hidden, pushed on by taps and by the end of each movement, which meet in
 * HandleOnAnimationFinished. The dialogue is called back when hiding starts, to open the next
 * line, and when it has ended, to take the widget back. The picture is a pooled widget of its own,
 * which the line holds until it is returned itself.
 */
using System.Collections;
using Art;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows one line of a conversation: the speaker comes in from a side, speaks, and leaves with the next tap.</summary>
public sealed class TutorialPopupDialogueCharacter : PoolableWidget
{
    public enum CharacterVisibility { Hidden = 0, Showing = 1, Shown = 2, Hiding = 3 }

    private const float TailSize = 54, TailWidth = 80, FlyBy = 700, FlyIn = 0.35f, FlyOut = 0.2f, BubbleWidth = 900, BubbleGap = 14, SecondsBetweenBubbles = 0.5f, Padding = 40, NameHeight = 62;

    private readonly List<Image> _bubbles = [];
    private Action<TutorialPopupDialogueCharacter>? _finishedHiding, _startedHiding;
    private TutorialDialoguePartConfig _part = null!;
    private TutorialPopupDialogueCharacterImage? _image;
    /// <summary>
    /// The movement shifts and fades only _whole, so the widget's own rectangle stays stretched and
    /// can be measured for the layout.
    /// </summary>
    private RectTransform _unitImageContainer = null!, _speechBubbleContainer = null!, _backgroundContainer = null!, _whole = null!;
    /// <summary>
    /// _words lies inside _group, so the text can fade out ahead of the picture.
    /// </summary>
    private CanvasGroup _group = null!, _words = null!;
    private Tween? _movement;
    private bool _hidesLater;
    /// <summary>
    /// The size the layout was last made for. OnLateFrame compares it with the current one.
    /// </summary>
    private Vector2 _fitted;

    public CharacterVisibility Visibility { get; private set; }
    public string? AssetName => _part?.AssetName;
    public string? BackgroundAssetName => _part?.BackgroundAssetName;

    /// <summary>
    /// False for a fullscreen line too, which is why the layout asks for IsLeft || IsFullscreen and
    /// puts such a line on the left.
    /// </summary>
    private bool IsLeft => _part.Position is TutorialCharacterPosition.TopLeft or TutorialCharacterPosition.BottomLeft;
    private bool IsFullscreen => _part.Position == TutorialCharacterPosition.Fullscreen || _part.SpeechBubbleStyle == TutorialSpeechBubbleStyle.Introscreen;

    /// <param name="hidesLater">Whether the line stays until the next one covers it.</param>
    /// <param name="showsAtOnce">Whether the line appears without a movement, as it has the same background as the one before.</param>
    public void Show(
        TutorialDialoguePartConfig part, Transform corner, int index, bool hidesLater, bool showsAtOnce, Action<TutorialPopupDialogueCharacter> finishedHiding,
        Action<TutorialPopupDialogueCharacter> startedHiding)
    {
        (_part, _hidesLater, _finishedHiding, _startedHiding) = (part, hidesLater, finishedHiding, startedHiding);
        // Parent and stretch come before Fit, which measures the resulting rectangle.
        Transform.SetParent(corner, false);
        this.Stretch();
        SceneObject.SetActive(true);
        Visibility = CharacterVisibility.Showing;
        // A pooled widget may still have the faded text of its last use.
        _words.Alpha = 1;
        Fit();
        // Only the fullscreen position can skip the movement: if the background stays the same, or
        // for a first line with the regular viewing direction. Finish then makes the line Shown
        // before Show returns. Otherwise fullscreen and intro lines fade in on the spot, while
        // others also slide in from 700 units to the left or right.
        if (part.Position == TutorialCharacterPosition.Fullscreen && (showsAtOnce || index == 0 && part.ViewingDirection == TutorialCharacterViewingDirection.Regular)) Finish(0, 1);
        else Move(IsFullscreen ? 0 : IsLeft ? -FlyBy : FlyBy, 0, 0, 1, FlyIn, Ease.CubicOut);
    }

    public void HandleTap()
    {
        // A tap during the entrance only completes it, the next one starts hiding, and one more
        // cuts the hiding short. A hidden line ignores taps.
        switch (Visibility)
        {
            case CharacterVisibility.Showing: Finish(0, 1); break;
            case CharacterVisibility.Shown:
                // Set before Move, whose steps fade the text only in this state.
                Visibility = CharacterVisibility.Hiding;
                // The picture stays opaque for as long as the next line takes to come in, so the
                // page does not show through between them. Only the text fades.
                if (_hidesLater) Move(0, 0, 1, 1, FlyIn, Ease.Linear);
                else Move(0, IsFullscreen ? 0 : IsLeft ? -FlyBy : FlyBy, 1, 0, FlyOut, Ease.CubicIn);
                _startedHiding?.Invoke(this);
                break;
            case CharacterVisibility.Hiding: Finish(0, 0); break;
            default: break;
        }
    }

    public void SetCharacterImage(TutorialPopupDialogueCharacterImage image)
    {
        // From here on this widget has to give the picture back, which ReturnToPool does.
        _image = image;
        Log($"Showing character image {_part.AssetName}");
        image.Transform.SetParent(_unitImageContainer, false);
        image.Stretch();
        if (_part.IsIntercomSpeechBubble) image.ShowAsIntercom();
        else image.StopShowingAsIntercom();
    }

    /// <summary>
    /// Each call adds an image, which stays until ReturnToPool destroys it. The sprite itself is
    /// left alone.
    /// </summary>
    public void SetBackgroundAsset(Sprite background)
    {
        Log($"Showing background {_part.BackgroundAssetName}");
        var picture = Shape.New<Image>("Background", "", _backgroundContainer).Stretch();
        (picture.Sprite, picture.RaycastTarget) = (background, false);
    }

    public override void ReturnToPool()
    {
        // A movement left running would go on changing a widget that is back in the pool.
        _movement?.Destroy();
        if (_image != null)
        {
            Log($"Returning character image {AssetName} to pool");
            _image.ReturnToPool();
        }
        _image = null;
        // Backgrounds are made anew for each use, so they are destroyed rather than pooled.
        // Otherwise the next line with this widget would show them.
        foreach (var picture in _backgroundContainer.GetInChildren<Image>(true))
        {
            Log($"Returning background {BackgroundAssetName} to pool");
            Destroy(picture.SceneObject);
        }
        base.ReturnToPool();
    }

    private static void Log(string message) => KalnCore.QMLogger.LogDebug($"[TutorialPopupDialogueCharacter] - {message}");

    protected override void Build()
    {
        _whole = Shape.New<RectTransform>("Whole", "", this).Stretch();
        _group = _whole.SceneObject.Add<CanvasGroup>();
        // The line takes no taps itself. The dialogue's tap area catches them and calls HandleTap.
        _group.BlocksRaycasts = false;
        _backgroundContainer = Shape.New<RectTransform>("Background", "", _whole).Stretch();
        _unitImageContainer = Shape.New<RectTransform>("Picture", "", _whole);
        _speechBubbleContainer = Shape.New<RectTransform>("Speech", "", _whole);
        _words = _speechBubbleContainer.SceneObject.Add<CanvasGroup>();
        _words.BlocksRaycasts = false;
    }

    /// <summary>The line is fitted again if the window's shape changes.</summary>
    protected override void OnLateFrame()
    {
        // There is no line to fit before the first Show. Comparing sizes matters because Fit
        // destroys and rebuilds all bubbles.
        if (_part != null && RectTransform.Rect.Size != _fitted) Fit();
    }

    private void Fit()
    {
        // Arrange has to come first: it sets the text's position afresh, and Speak may then lower
        // it.
        _fitted = RectTransform.Rect.Size;
        Arrange();
        Speak();
    }

    /// <summary>Puts the speaker into the corner, and the text beside or above.</summary>
    private void Arrange()
    {
        var isTop = _part.Position is TutorialCharacterPosition.TopLeft or TutorialCharacterPosition.TopRight;
        var (isWide, isIntercom) = (PageLayout.IsWide, _part.IsIntercomSpeechBubble);
        var size = isIntercom ? 380 : isWide ? 1000f : 900;
        var left = IsLeft || IsFullscreen;
        // For example, an ordinary speaker at the lower left of a wide window is 1000 in size at
        // (60, -30), with the text at (900, 470).
        float x = isIntercom ? 90 : isWide ? 60 : -60, y = isIntercom ? 360 : -30;
        At(_unitImageContainer, isTop ? left ? Align.UpperLeft : Align.UpperRight : left ? Align.LowerLeft : Align.LowerRight, left ? x : -x, isTop ? -200 : y, size, size);
        var mirrored = _part.ViewingDirection == TutorialCharacterViewingDirection.Inversed;
        // A negative scale mirrors around the pivot, so with a pivot in the corner the picture
        // would flip out of its place. The pivot goes to the middle, and half the size is added to
        // the position to make up for it: 60 becomes 560 and -30 becomes 470.
        _unitImageContainer.Pivot = new(0.5f);
        _unitImageContainer.AnchoredPosition += new Vector2(left ? size / 2 : -size / 2, isTop ? -size / 2 : size / 2);
        _unitImageContainer.LocalScale = new(mirrored ? -1 : 1, 1, 1);
        var (fromSide, above) = !isWide ? (90, y + size - 10) : isIntercom ? (x + size + 30, y + 90) : (size - 100, size / 2 - 30);
        // Bubbles stack upwards from this container, so below a top corner it is put 240 further
        // down to leave them room.
        At(_speechBubbleContainer, isTop ? left ? Align.UpperLeft : Align.UpperRight : left ? Align.LowerLeft : Align.LowerRight, left ? fromSide : -fromSide, isTop ? -above - 240 : above, BubbleWidth, 100);
    }

    /// <summary>Adds a bubble for each text; the first has the speaker's name.</summary>
    private void Speak()
    {
        foreach (var bubble in _bubbles) Destroy(bubble.SceneObject);
        _bubbles.Clear();
        // Only a single text is shown as angry.
        var isAngry = _part is { SpeechBubbleStyle: TutorialSpeechBubbleStyle.Angry, LocalizationKeys.Length: 1 };
        var isEnemy = RunningBattle.IsActive && RunningBattle.Enemies.Contains(_part.AssetName ?? "");
        var y = 0f;
        // Goes from the last text to the first, as the stack grows from the bottom. With three
        // texts, i is 0 for the third, which is lowest and pops up after 1 second, and 2 for the
        // first, which is on top, has the name and is there at once.
        foreach (var (i, key) in _part.LocalizationKeys.Reverse().Index())
        {
            var isFirst = i == _part.LocalizationKeys.Length - 1;
            var name = isFirst ? _part.NameLocalizationKey ?? "" : "";
            var bubble = Panel("bubble.speech", _speechBubbleContainer, Align.LowerLeft, 0, y, BubbleWidth, 100);
            var label = Text(key, "body", bubble, Align.UpperLeft, Padding, name == "" ? -28 : -50, BubbleWidth - Padding * 2, 40).In(isAngry ? "enemy-20" : "ink");
            (label.FontSize, label.Wrap, label.Alignment) = (isAngry ? 46 : 38, true, Align.UpperLeft);
            // The height depends on the wrapped text, so the bubble starts with a provisional 100
            // and is resized after measuring. A text 80 high gives 88, and a bubble of 146 without
            // a name or 172 with one, whose text starts lower to clear the name plate.
            var high = label.PreferredFor(label.Text, BubbleWidth - Padding * 2).Y + 8;
            label.RectTransform.SizeDelta = new(BubbleWidth - Padding * 2, high);
            var height = high + (name == "" ? 58 : 84);
            bubble.RectTransform.SizeDelta = new(BubbleWidth, height);
            if (i == 0)
            {
                // The tail points towards the speaker, who is beside the bubble in a wide window and below it in an upright one. Only the part outside of the bubble is seen.
                var (isLeft, isBeside) = (IsLeft || IsFullscreen, PageLayout.IsWide);
                // The tail is a square of 54 turned by 45 degrees, about 76 across, centred on the
                // edge of this masked area of 80. The mask cuts off the half over the bubble, and
                // about 38 stick out.
                var outside = At(Shape.New<RectTransform>("Point", "", bubble), isLeft ? Align.LowerLeft : Align.LowerRight, 0, 0, TailWidth, TailWidth);
                outside.Pivot = isBeside ? new(isLeft ? 1 : 0, 0.5f) : new(0.5f, 1);
                // The 1 makes the area overlap the bubble slightly, so that no gap shows between
                // bubble and tail.
                outside.AnchoredPosition = isBeside ? new(isLeft ? 1 : -1, height / 2) : new(isLeft ? 92 : -92, 1);
                outside.SceneObject.Add<RectMask>();
                var point = Panel("bubble.speech.tail", outside, isBeside ? isLeft ? Align.MiddleRight : Align.MiddleLeft : Align.UpperCenter, 0, 0, TailSize, TailSize).RectTransform;
                (point.Pivot, point.LocalAngles) = (new(0.5f), new(0, 0, 45));
            }
            if (name != "")
            {
                // Raised by half its height, so that it straddles the bubble's upper edge. Anger
                // takes precedence over the enemy's colour.
                var plate = Panel(isAngry ? "pill" : isEnemy ? "pill.enemy" : "pill.rare", bubble, Align.UpperLeft, 30, NameHeight / 2, 100, NameHeight);
                var who = Text(name, "heading", plate, Align.MiddleLeft, 24, 0, 500, 50);
                if (RunningBattle.IsActive && RunningBattle.Fallen.Contains(_part.AssetName ?? "")) who.Say("UI/Tutorial_Wounded", ("NAME", name));
                // Measured only now, as the wounded text replaces the plain name and has another
                // width. The 48 is the margin of 24 on both sides.
                plate.RectTransform.SizeDelta = new(who.PreferredSize.X + 48, NameHeight);
            }
            y += height + BubbleGap;
            _bubbles.Add(bubble);
            // The bubbles appear one after the other.
            if (!isFirst) bubble.Pop((_part.LocalizationKeys.Length - 1 - i) * SecondsBetweenBubbles, 0.9f);
        }
        // Long texts may need the room beside the speaker's feet.
        if (_part.Position is TutorialCharacterPosition.TopLeft or TutorialCharacterPosition.TopRight) return;
        // Lowers the text if the stack would reach beyond the top, but not below the window's
        // lower edge. In a window 1000 high, a stack of 600 leaves 338, so a text at 470 moves
        // down to 338. Top corners return before this, as their offsets are negative and would be
        // raised to 0.
        var (room, at) = (RectTransform.Rect.Height - y - NameHeight, _speechBubbleContainer.AnchoredPosition);
        _speechBubbleContainer.AnchoredPosition = at with { Y = MathF.Max(0, MathF.Min(at.Y, room)) };
    }

    private void Move(float from, float to, float alphaFrom, float alphaTo, float seconds, Ease ease)
    {
        // Two movements at once would fight over the position, and the end of the older one could
        // advance the state too early.
        _movement?.Destroy();
        _movement = Tween.To(this, () => 0f, share =>
        {
            _whole.AnchoredPosition = new(from + (to - from) * share, 0);
            _group.Alpha = alphaFrom + (alphaTo - alphaFrom) * share;
            // The text fades out quickly, so that two lines are never seen at once.
            if (Visibility == CharacterVisibility.Hiding) _words.Alpha = 1 - share;
        }, 1f, seconds, ease).OnDone(HandleOnAnimationFinished);
    }

    /// <summary>Ends the movement at once.</summary>
    private void Finish(float at, float alpha)
    {
        // Takes the same last step as a movement that runs out, so a tap and a finished tween lead
        // to the same state.
        _movement?.Destroy();
        (_whole.AnchoredPosition, _group.Alpha) = (new(at, 0), alpha);
        HandleOnAnimationFinished();
    }

    private void HandleOnAnimationFinished()
    {
        if (Visibility == CharacterVisibility.Showing) Visibility = CharacterVisibility.Shown;
        else if (Visibility == CharacterVisibility.Hiding)
        {
            Visibility = CharacterVisibility.Hidden;
            SceneObject.SetActive(false);
            // Comes last, as the dialogue answers by returning this widget to the pool.
            _finishedHiding?.Invoke(this);
        }
    }
}

/// <summary>The speaker's picture. It flickers if the line comes over an intercom.</summary>
public sealed class TutorialPopupDialogueCharacterImage : PoolableWidget
{
    private static readonly int _distortion = Shader.Id("_DistortionMult");

    private Image _image = null!;

    /// <summary>The frame of the picture, which ends at the chest and needs an edge if it does not end with the window.</summary>
    private Image _screen = null!, _frame = null!;
    /// <summary>
    /// Fetched for the first intercom line and then kept, also while the widget is in the pool.
    /// </summary>
    private Material? _intercom;
    private Routine? _flicker;

    public void Show(string assetName) => _image.Sprite = PictureOf(assetName);
    /// <summary>
    /// The dialogue calls this for all speakers before the first line, so the size and options
    /// asked for ahead are the same as those shown later.
    /// </summary>
    internal static Sprite PictureOf(string assetName) => PortraitArt.Get(UnitArt.Look(assetName), 512, clear: true);

    public void ShowAsIntercom()
    {
        // The material has to be there before the flicker starts, as Distort writes to it without
        // a check.
        _image.Material = _intercom ??= KalnVisuals.GetTutorialUnitIntercomMaterial();
        ShowFrame(true);
        StartIntercomDistortion();
    }

    public void StopShowingAsIntercom()
    {
        // The picture exists only once Build has run. Before that there is just the flicker to
        // stop.
        if (_image != null)
        {
            _image.Material = null;
            ShowFrame(false);
        }
        StopIntercomDistortion();
    }

    public void StartIntercomDistortion()
    {
        // Ends an earlier flicker first, as its routine could no longer be stopped once _flicker
        // is overwritten.
        StopIntercomDistortion();
        _flicker = Run(Distort());
    }

    public void StopIntercomDistortion()
    {
        if (_flicker != null) Stop(_flicker);
        _flicker = null;
    }

    public override void ReturnToPool()
    {
        base.ReturnToPool();
        // The next speaker to get this widget may not be on an intercom, so material, frame and
        // flicker are removed here.
        StopShowingAsIntercom();
    }

    public override void ResetWidget(SceneObject template)
    {
        base.ResetWidget(template);
        StopShowingAsIntercom();
    }

    protected override void Build()
    {
        // The order of making is the order of drawing: the screen behind the face, the frame in
        // front.
        _screen = Shape.New<Image>("Screen", "well", this).Stretch();
        _image = Shape.New<Image>("Face", "", this).Stretch();
        _frame = Shape.New<Image>("Frame", "frame.own", this).Stretch(-4, -4, -4, -4);
        foreach (var part in (ReadOnlySpan<Image>)[_screen, _image, _frame]) part.RaycastTarget = false;
        ShowFrame(false);
    }

    private void ShowFrame(bool isShown)
    {
        _screen.SceneObject.SetActive(isShown);
        _frame.SceneObject.SetActive(isShown);
    }

    /// <summary>
    /// Sets the distortion once per frame from a curve over the current time. The loop has no end
    /// of its own and runs until StopIntercomDistortion stops it.
    /// </summary>
    private IEnumerator Distort()
    {
        for (;;)
        {
            _intercom!.Set(_distortion, KalnVisuals.GetIntercomDistortionEffectAnimationCurve(Clock.Now));
            yield return null;
        }
    }
}
