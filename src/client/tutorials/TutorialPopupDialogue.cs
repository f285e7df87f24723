using System.Diagnostics.CodeAnalysis;
using Art;
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Plays a conversation, one line after the other. A tap anywhere goes on.</summary>
public sealed class TutorialPopupDialogue : Screen
{
    private const float BackgroundDarknessMeta = 0.72f, BackgroundDarknessBattle = 0.6f;

    /// <summary>What stands above a board in an upright window: round, turn and portraits.</summary>
    private const float AboveBoard = 206;

    private readonly List<TutorialPopupDialogueCharacter> _currentlyShownCharacters = [];
    private List<TutorialDialoguePartConfig> _dialoguePartConfigs = [];
    private int _currentDialoguePartConfig;
    private Action _onDialogueFinished = null!;
    private Action<TutorialDialoguePartConfig>? _onDialoguePartCompleted;
    private Image _backgroundFade = null!, _below = null!;
    private SceneObject _hints = null!, _taps = null!;
    private HorizontalLayout? _next;
    private Button? _skip;
    private Tween? _fade;

    /// <summary>There are lines of which the player has not seen the end.</summary>
    internal bool IsTalking => _dialoguePartConfigs.Count > 0;

    /// <summary>The player wants to hear no more of the whole tutorial.</summary>
    public Action? OnSkipped { get; set; }

    /// <param name="theme">The land of which is spoken.</param>
    /// <param name="onDialogueFinished">Called when the last line has gone.</param>
    [SuppressMessage("Style", "IDE0060", Justification = "Speakers stand before what is there already.")]
    public void Show(List<TutorialDialoguePartConfig> lines, Boards.Theme theme, Action? onDialogueFinished, Action<TutorialDialoguePartConfig>? onDialoguePartCompleted)
    {
        TrackGuiShow();
        Reset();
        SceneObject.SetActive(true);
        if (RunningBattle.IsBattleActive && SceneObject.FindAll<KalnMainView>().FirstOrDefault() is { GameViews: { } views })
        {
            // Before the battle the player's heroes only have their places.
            HashSet<string> there = [.. views.GetAllUnitViews().Select(it => NameOf(it.UnitId)), .. views.GetPlaceholderUnitViews().Select(it => NameOf(it.UnitId))];
            lines = lines.ConvertAll(line => line.SpeechBubbleStyle != TutorialSpeechBubbleStyle.Regular || string.IsNullOrEmpty(line.AssetName) || there.Contains(NameOf(line.AssetName)) ? line : line.FromAfar());
        }
        (_dialoguePartConfigs, _onDialogueFinished, _onDialoguePartCompleted) = (lines, onDialogueFinished!, onDialoguePartCompleted);
        foreach (var speaker in lines.Select(static line => line.AssetName).Distinct()) Load(speaker);
        _hints.SetActive(true);
        Arrange();
        var startsAtOnce = lines[0].SpeechBubbleStyle == TutorialSpeechBubbleStyle.Introscreen;
        // A tap before the first word can be read was meant for the page. On a board it would move somebody.
        _taps.SetActive(RunningBattle.IsBattleActive || startsAtOnce);
        Fade(RunningBattle.IsBattleActive ? BackgroundDarknessBattle : BackgroundDarknessMeta, startsAtOnce ? null : ShowLine);
        if (startsAtOnce) ShowLine();
    }

    /// <summary>Whoever fights for an enemy has a kind of his own.</summary>
    private static string NameOf(string unit) =>
        KalnBattle.UnitNamingConventions.GetUnitIdWithoutLevel(unit).Replace("Boss", "", StringComparison.Ordinal).Replace("Npc", "", StringComparison.Ordinal);

    public void HandleOnTapped()
    {
        foreach (var character in _currentlyShownCharacters.ToArray()) character.HandleTap();
    }

    /// <summary>Whatever is still to be said, the tutorial goes on with its next step.</summary>
    internal void Finish()
    {
        var finished = _onDialogueFinished;
        Hide();
        finished?.Invoke();
    }

    protected override void HideInternal()
    {
        Reset();
        base.HideInternal();
        UnloadAssetBundleGroup();
    }

    internal override void Make()
    {
        // Below the words of the step that has it.
        BuildCanvas(KalnTutorialHud.Order - 1);
        Get<CanvasScaler>()!.WideReference = PageLayout.Wide;
        _backgroundFade = Shape.New<Image>("Dark", "", this).Stretch();
        (_backgroundFade.Sprite, _backgroundFade.Color, _backgroundFade.RaycastTarget) = (Sprite.White, default, false);
        _below = Shade("down", "ink/90", this, 0, 0, 0, 1400);
        // The whole screen is the button that goes on.
        _taps = Shape.New<HitArea>("UI/BattleEndScreen_Continue", "", this).Stretch().SceneObject;
        _taps.Add<Button>().Clicked.Add(HandleOnTapped);
        var hints = Shape.New<RectTransform>("Hints", "", this).Stretch();
        _hints = hints.SceneObject;
        // Whatever button lies below must not be read with it.
        var next = _next = Row(hints, 4, "pill.condition");
        (next.Padding, next.ChildAlignment, next.SceneObject.Add<FitContent>().Width) = (new(26, 14, 8, 8), Align.MiddleRight, true);
        Text("UI/ChestScreen_TapToGoOn", "body", next).Wrap = false;
        Sign("right", "gold", next, 44).Breathe(0.2f);
        var skip = _skip = Shape.New<Button>("UI/Tutorial_Skip", "button", hints).Feel();
        Text("UI/Tutorial_Skip", "heading.center", skip, Align.MiddleLeft, 20, 0, 126, 50, Align.MiddleCenter).In("muted+20");
        Sign("fast", "muted+20", skip, Align.MiddleRight, -22, 0, 46);
        skip.Clicked.Add(() => OnSkipped?.Invoke());
        Arrange();
    }

    protected override void OnRectChanged() => Arrange();

    protected override void OnFrame()
    {
        if (!_taps.ActiveSelf && _currentDialoguePartConfig < _dialoguePartConfigs.Count && _currentlyShownCharacters is [{ Visibility: TutorialPopupDialogueCharacter.CharacterVisibility.Shown }, ..]) _taps.SetActive(true);
    }

    /// <summary>The corner below belongs to what the player does next: whoever taps in rhythm would press that after the last line.</summary>
    private void Arrange()
    {
        if (_skip == null || _next == null) return;
        var top = RunningBattle.IsBattleActive && !BattleShape.IsWide ? AboveBoard : 0;
        At(_skip, Align.UpperRight, -24, -14 - top, 220, 84);
        At(_next, Align.UpperRight, -24, -112 - top, _next.RectTransform.SizeDelta.X, 72);
    }

    private void Reset()
    {
        _fade?.Destroy();
        KalnViewLogger.Log("[TutorialPopupDialogue] - Reset. This means all asset bundle callbacks are cancelled!", LogTopic.Tutorial, LogLevel.Info);
        foreach (var character in _currentlyShownCharacters.ToArray()) Return(character);
        (_dialoguePartConfigs, _currentDialoguePartConfig, _onDialogueFinished, _onDialoguePartCompleted) = ([], 0, null!, null!);
        SoundPlayer.Instance?.OnExitContext(SoundContext.DialoguePopup);
    }

    /// <summary>Pictures take some frames, and nobody is to begin without his face.</summary>
    private static void Load(string? speaker)
    {
        if (string.IsNullOrEmpty(speaker)) return;
        KalnViewLogger.Log($"[TutorialPopupDialogue] - Starting loading of {speaker}", LogTopic.Tutorial, LogLevel.Info);
        var picture = UnitArt.Find(speaker) == null ? null : TutorialPopupDialogueCharacterImage.PictureOf(speaker);
        KalnViewLogger.Log($"[TutorialPopupDialogue] - Finished loading {speaker}: {picture}", LogTopic.Tutorial, LogLevel.Info);
        if (picture == null) KalnViewLogger.Log($"Tutorial character prefab for asset assetName `{speaker}` does not exist!", LogTopic.Tutorial, LogLevel.Error);
    }

    private void ShowLine()
    {
        var (line, index) = (_dialoguePartConfigs[_currentDialoguePartConfig], _currentDialoguePartConfig);
        var (previous, next) = (_dialoguePartConfigs.ElementAtOrDefault(index - 1), _dialoguePartConfigs.ElementAtOrDefault(index + 1));
        var character = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<TutorialPopupDialogueCharacter>(), Transform);
        var sounds = SoundPlayer.Instance;
        sounds?.OnEnterContext(SoundContext.DialoguePopup);
        sounds?.OnPopupNarrativeOpen();
        character.Show(
            line, Transform, index,
            hidesLater: line.SpeechBubbleStyle == TutorialSpeechBubbleStyle.Introscreen && next?.SpeechBubbleStyle == TutorialSpeechBubbleStyle.Introscreen,
            showsAtOnce: previous != null && previous.BackgroundAssetName == line.BackgroundAssetName, Return, HandleStartedHiding);
        // Behind hints and taps.
        character.Transform.SiblingIndex = _below.Transform.SiblingIndex + 1 + _currentlyShownCharacters.Count;
        // Whoever speaks on the page itself covers none of it.
        if (line.SpeechBubbleStyle == TutorialSpeechBubbleStyle.Introscreen && !string.IsNullOrEmpty(line.BackgroundAssetName))
        {
            if (!_dialoguePartConfigs.Take(index).Any(it => it.BackgroundAssetName == line.BackgroundAssetName)) KalnViewLogger.Log($"[TutorialPopupDialogue] - Starting loading of background {line.BackgroundAssetName}", LogTopic.Tutorial, LogLevel.Info);
            if (KalnAssets.LoadAsset<Sprite>(NamingConventions.Units.TutorialBackgroundPrefab(line.BackgroundAssetName), GetAssetBundleGroup()) is { } background) character.SetBackgroundAsset(background);
        }
        // Nobody speaks with somebody else's face.
        if (!string.IsNullOrEmpty(line.AssetName) && UnitArt.Find(line.AssetName) != null)
        {
            var image = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<TutorialPopupDialogueCharacterImage>(), Transform);
            image.Show(line.AssetName);
            character.SetCharacterImage(image);
        }
        else if (!string.IsNullOrEmpty(line.AssetName))
            KalnViewLogger.Log($"[TutorialPopupDialogue] - Showing next tutorial character image, but the asset {line.AssetName} is not loaded yet.", LogTopic.Tutorial, LogLevel.Info);
        _currentlyShownCharacters.Add(character);
    }

    /// <summary>The next one comes while this one goes.</summary>
    private void HandleStartedHiding(TutorialPopupDialogueCharacter character)
    {
        SoundPlayer.Instance?.OnExitContext(SoundContext.DialoguePopup);
        _onDialoguePartCompleted?.Invoke(_dialoguePartConfigs[_currentDialoguePartConfig]);
        if (++_currentDialoguePartConfig < _dialoguePartConfigs.Count)
        {
            ShowLine();
            return;
        }
        _hints.SetActive(false);
        // What lies behind is seen again, and whoever taps there is not to lose it.
        _taps.SetActive(false);
        Fade(0, Finish);
    }

    private void Return(TutorialPopupDialogueCharacter character)
    {
        if (_currentlyShownCharacters.Remove(character)) character.ReturnToPool();
    }

    private void Fade(float to, Action? then)
    {
        _fade?.Destroy();
        var color = Engine.Views.Theme.Color("ink");
        _fade = Tween.To(this, () => _backgroundFade.Color.A, alpha => (_backgroundFade.Color, _below.Tint) = (color.WithAlpha(alpha), Color.White.WithAlpha(Math.Clamp(alpha * 2, 0, 1))), to, Motion.Usual)
            .OnDone(() => then?.Invoke());
    }
}
