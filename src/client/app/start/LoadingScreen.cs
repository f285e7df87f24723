/*
 * Keeps a canvas with a picture, texts and a progress bar in place while scenes change. Create has
 * to come first, since it builds the parts that the other methods use. Init then starts the bar,
 * lets Show choose the texts and lets Arrange place them. After that OnFrame moves the bar towards
 * the last desired value and arranges again when the window changes between wide and upright. A
 * caller can wait for a value with YieldUntilProgressIsReached, and Unload removes the canvas.
 */
using System.Collections;
using System.Globalization;
using Engine;
using Engine.Views;
using KalnBattle;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Covers the change between two scenes with a picture, a saying, a tip and the progress.</summary>
public sealed class LoadingScreen : Behaviour
{
    private const int Order = 980, SayingsOfHeroes = 3;
    private const float WordsWidth = 1000, Margin = 60;

    private CanvasGroup _group = null!;
    private RectTransform _words = null!, _bar = null!;
    private RawImage _picture = null!;
    private HorizontalLayout _speakerRow = null!;
    private Image _ground = null!, _fill = null!, _left = null!, _faction = null!;
    private TextLabel _quote = null!, _speaker = null!, _tip = null!, _doing = null!, _percent = null!;
    /// <summary>
    /// Progress runs from 0 to 1 and _speed is its change per second. A speed of 0 means that the
    /// bar stands still, and then _desiredProgress has no effect.
    /// </summary>
    private float _currentProgress, _desiredProgress, _speed;
    private ConnectHint _connectHint = null!;
    private LoadingPicture? _shown;
    private string? _subject;

    /// <summary>The number of the last tip, so that it isn't repeated.</summary>
    private static int _lastTip;
    /// <summary>
    /// The window shape of the last arrangement. Null differs from both shapes, so the first frame
    /// arranges even without Init.
    /// </summary>
    private bool? _isWide;

    /// <summary>The opacity of the screen.</summary>
    public float Alpha { get => _group.Alpha; set => _group.Alpha = value; }

    public static LoadingScreen Create()
    {
        var canvas = Layer("LoadingScreen", Order);
        canvas.KeepAcrossScenes = true;
        canvas.Get<CanvasScaler>()!.WideReference = PageLayout.Wide;
        var it = canvas.Add<LoadingScreen>();
        it.Build(canvas);
        return it;
    }

    /// <summary>Chooses a picture and a saying for this change of scenes.</summary>
    public void Init(Module module, LoadingPicture picture)
    {
        // A new screen starts at 5 %, while one that already stands at 0.3 keeps it, so the bar
        // doesn't jump back. From 0.05 the next call moves it by 0.55 in 1.2 seconds, about 0.46
        // per second; from 0.6 upwards it stays.
        SetProgress(MathF.Max(_currentProgress, 0.05f));
        ApproachProgressOverTime(0.6f, 1.2f);
        _connectHint.SceneObject.SetActive(false);
        _doing.Say(module == Module.Battle ? "UI/Loading_Battle" : "UI/Loading_Home");
        Show(picture);
        // Comes after Show, because it crops the picture that Show has stored.
        Arrange();
    }

    public void ShowConnectHint() => _connectHint.Show();

    /// <summary>Shows a saying of the hero in the picture, or a text about the place.</summary>
    public void Show(LoadingPicture picture)
    {
        var subject = picture.UnitId ?? picture.PlaceId;
        // The saying stays if the picture shows the same hero.
        if (_subject != null && _subject == subject) return;
        (_shown, _subject) = (picture, subject);
        var tips = Globals.Get()?.gameConfigData?.gameConfigDto?.tips;
        if (tips is { Count: 0 }) KalnViewLogger.Log("There seem to be no tip images available!", KalnCore.LogTopic.Loading, KalnCore.LogLevel.Error);
        // A step from 1 to Count - 1 can't lead back to the same tip: with 5 tips, the last one 3
        // and a step of 4, (3 + 4) % 5 gives 2.
        if (tips is { Count: > 1 }) _lastTip = (_lastTip + Rng.Range(1, tips.Count)) % tips.Count;
        // The remainder keeps the index valid if the list has shrunk to a single tip: 4 % 1 is 0.
        _tip.Say(tips is { Count: > 0 } ? $"Tips/{tips[_lastTip % tips.Count]}" : "");
        _tip.Transform.Parent!.SceneObject.SetActive(tips is { Count: > 0 });
        (_picture.Texture, _picture.Enabled) = (picture.Texture, picture.Texture != null);
        _ground.Color = subject == null ? Color.Clear : Theme.Color("night");
        foreach (var label in (ReadOnlySpan<TextLabel>)[_quote, _speaker]) label.SceneObject.SetActive(subject != null);
        _faction.SceneObject.SetActive(false);
        if (subject == null) return;
        picture.Fit(_picture);
        if (picture.UnitId is not { } unitId)
        {
            _quote.Say(KalnLocalization.LoadingScreens.LocationQuote, subject);
            _speaker.Say(KalnLocalization.LoadingScreens.LocationName, subject);
            return;
        }
        // The hero's own texts are set first and stay unless the roll of one in three succeeds,
        // the faction is known and it has a text.
        _quote.Say($"Units/{UnitNamingConventions.GetUnitIdForUniverse(unitId)}_Quote");
        _speaker.Say(KalnLocalization.Units.UnitShortNameTerm(unitId));
        // Sometimes the saying is one for the hero's whole faction.
        if (Rng.Range(0, SayingsOfHeroes) == 0 && Globals.Get()?.unitProgression?.GetPropertiesForUnit(unitId)?.FactionId is { } factionId
            && Terms.Has($"LoadingScreens/{factionId}_Quote"))
        {
            _quote.Say(KalnLocalization.LoadingScreens.FactionQuote, factionId);
            _speaker.Say("LoadingScreens/Motto", ("FACTION", KalnLocalization.Units.FactionNameTerm(factionId)));
            _faction.Sprite = KalnVisuals.FactionSprite(factionId);
            _faction.SceneObject.SetActive(true);
        }
    }

    public void SetProgress(float newProgress)
    {
        (_currentProgress, _speed) = (newProgress, 0);
        // The fill is anchored to a share of the bar, so 0.42 covers 42 % of it. Only the fill is
        // clamped, not the stored value or the number.
        _fill.RectTransform.AnchorMax = new(Math.Clamp(newProgress, 0.01f, 1), 1);
        _percent.Text = Numbers.Percent((int)MathF.Round(newProgress * 100));
    }

    /// <summary>Moves the progress to a value, but never back.</summary>
    public void ApproachProgressOverTime(float desiredProgress, float timeInSeconds)
    {
        // The last call counts, even if the value is already reached.
        _speed = 0;
        if (desiredProgress <= _currentProgress) return;
        // Without time the value is set at once, which also avoids a division by zero. Otherwise
        // 0.2 to 0.6 in 2 seconds gives a speed of 0.2 per second.
        if (timeInSeconds <= 0) SetProgress(desiredProgress);
        else (_desiredProgress, _speed) = (desiredProgress, (desiredProgress - _currentProgress) / timeInSeconds);
    }

    /// <summary>Waits until the visible progress has reached a value.</summary>
    public IEnumerator YieldUntilProgressIsReached(float desiredProgress)
    {
        while (_currentProgress < desiredProgress) yield return null;
    }

    /// <summary>
    /// The canvas survives scene changes, so it stays until this call. The picture isn't disposed
    /// of here.
    /// </summary>
    public void Unload() => Destroy(SceneObject);

    protected override void OnFrame()
    {
        if (_isWide != PageLayout.IsWide) Arrange();
        if (_speed <= 0) return;
        // SetProgress clears the speed, so it is kept here and put back until the goal is reached.
        // The minimum prevents overshooting: from 0.59 a step of 0.05 ends at 0.6, and the speed
        // stays 0.
        var speed = _speed;
        SetProgress(MathF.Min(_desiredProgress, _currentProgress + speed * Clock.RealDelta));
        if (_currentProgress < _desiredProgress) _speed = speed;
    }

    private void Build(SceneObject canvas)
    {
        _group = canvas.Add<CanvasGroup>();
        // The background takes all taps. It is transparent for the title until there is a picture.
        _ground = Shape.New<Image>("Ground", "ground", canvas).Stretch();
        (_ground.Sprite, _ground.RaycastTarget, _ground.KeepAspect) = (Sprite.White, true, false);
        _picture = Shape.New<RawImage>("Picture", "", canvas).Stretch();
        _picture.RaycastTarget = false;
        // Arrange shows this shade only in wide windows, where the words stand on the left; the
        // lower one stays in both shapes.
        _left = Shade("left", "night/88", canvas);
        Shade("down", "night/97", canvas).RectTransform.AnchorMax = new(1, 0.5f);

        _words = Shape.New<RectTransform>("Words", "", canvas);
        var words = _words.AsStack(10);
        _quote = Text("", "display", words).Rim(5);
        // Some sayings are longer.
        (_quote.MinSize, _quote.MaxSize) = (40, _quote.FontSize);
        _speakerRow = Row(words, 12);
        _faction = Sign("flag", "white", _speakerRow, 48);
        _speaker = Text("", "body", _speakerRow).In("gold+30");
        var tip = Row(words, 24, "pill.low");
        (tip.Padding, tip.ChildAlignment) = (new(28, 28, 24, 24), Align.MiddleLeft);
        Sign("info", "cyan", tip, 56);
        _tip = Text("", "body", tip).Grow();
        _connectHint = ConnectHint.Create(words);

        _bar = Shape.New<RectTransform>("Bar", "", canvas);
        var bar = Shape.New<Image>("Ground", "bar", _bar).Stretch(0, 0, 0, 30);
        _fill = Shape.New<Image>("Fill", "bar.fill.gold", bar).Stretch(2, 2, 2, 2);
        _doing = Text("", "caption", _bar, Align.UpperLeft, 4, 16, 500, 36).In("text");
        _percent = Text("", "number", _bar, Align.UpperRight, -4, 20, 200, 44, Align.MiddleRight).In("gold");
    }

    /// <summary>Arranges the texts below the hero in an upright window, and beside him in a wide one.</summary>
    private void Arrange()
    {
        var isWide = PageLayout.IsWide;
        _isWide = isWide;
        _left.SceneObject.SetActive(isWide);
        _left.RectTransform.AnchorMax = new(0.62f, 1);
        _quote.Alignment = _speakerRow.ChildAlignment = isWide ? Align.MiddleLeft : Align.MiddleCenter;
        (_words.AnchorMin, _words.AnchorMax, _words.Pivot) = (new(isWide ? 0 : 0.5f, 0), new(isWide ? 0 : 0.5f, 0), new(isWide ? 0 : 0.5f, 0));
        (_words.AnchoredPosition, _words.SizeDelta) = (new(isWide ? 90 : 0, 190), new(WordsWidth, 0));
        // The pivot is at the lower edge, so longer texts grow upwards from 190 and keep clear of
        // the bar, which ends at 122.
        _words.GetOrAddComponent<FitContent>().Height = true;
        (_bar.AnchorMin, _bar.AnchorMax, _bar.Pivot) = (default, new(1, 0), new(0.5f, 0));
        (_bar.OffsetMin, _bar.OffsetMax) = (new(isWide ? 90 : Margin, 62), new(isWide ? -90 : -Margin, 122));
        // The visible part depends on the window shape. Before the first Show there is no picture
        // to crop.
        _shown?.Fit(_picture);
    }
}
