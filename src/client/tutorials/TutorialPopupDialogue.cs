using System.Diagnostics.CodeAnalysis;
using Art;
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Plays a conversation line by line. A tap anywhere shows the next line.</summary>
public sealed class TutorialPopupDialogue : Screen
{
    private const float BackgroundDarknessMeta = 0.72f, BackgroundDarknessBattle = 0.6f;

    /// <summary>The height of the display above the board in an upright window: round, turn and portraits.</summary>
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

    /// <summary>Whether the conversation is not over yet.</summary>
    internal bool IsTalking => _dialoguePartConfigs.Count > 0;

    /// <summary>Called when the player skips the whole tutorial.</summary>
    public Action? OnSkipped { get; set; }

    /// <param name="theme">The theme of the board in the background.</param>
    /// <param name="onDialogueFinished">Called after the last line.</param>
    [SuppressMessage("Style", "IDE0060", Justification = "Speakers stand before what is there already.")]
    public void Show(List<TutorialDialoguePartConfig> lines, Boards.Theme theme, Action? onDialogueFinished, Action<TutorialDialoguePartConfig>? onDialoguePartCompleted)
    {
        TrackGuiShow();
        Reset();
        SceneObject.SetActive(true);
        if (RunningBattle.IsBattleActive && SceneObject.FindAll<KalnMainView>().FirstOrDefault() is { GameViews: { } views })
        {
            // Before the battle the player's heroes are only placeholders, which count as well.
            HashSet<string> there = [.. views.GetAllUnitViews().Select(it => NameOf(it.UnitId)), .. views.GetPlaceholderUnitViews().Select(it => NameOf(it.UnitId))];
            lines = lines.ConvertAll(line => line.SpeechBubbleStyle != TutorialSpeechBubbleStyle.Regular || string.IsNullOrEmpty(line.AssetName) || there.Contains(NameOf(line.AssetName)) ? line : line.FromAfar());
        }
        (_dialoguePartConfigs, _onDialogueFinished, _onDialoguePartCompleted) = (lines, onDialogueFinished!, onDialoguePartCompleted);
        foreach (var speaker in lines.Select(static line => line.AssetName).Distinct()) Load(speaker);
        _hints.SetActive(true);
        Arrange();
        var startsAtOnce = lines[0].SpeechBubbleStyle == TutorialSpeechBubbleStyle.Introscreen;
        // On a page, taps are not caught until the first line can be read, as they were meant for the page. On a board they always are, as they would move a unit.
        _taps.SetActive(RunningBattle.IsBattleActive || startsAtOnce);
        Fade(RunningBattle.IsBattleActive ? BackgroundDarknessBattle : BackgroundDarknessMeta, startsAtOnce ? null : ShowLine);
        if (startsAtOnce) ShowLine();
    }

    /// <summary>Returns the name of a unit without its level. A hero who fights for the enemy has an id of its own.</summary>
    private static string NameOf(string unit) =>
        KalnBattle.UnitNamingConventions.GetUnitIdWithoutLevel(unit).Replace("Boss", "", StringComparison.Ordinal).Replace("Npc", "", StringComparison.Ordinal);

    public void HandleOnTapped()
    {
        foreach (var character in _currentlyShownCharacters.ToArray()) character.HandleTap();
    }

    /// <summary>Ends the conversation, even if there are further lines, and continues with the tutorial's next step.</summary>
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
        // The conversation lies below the texts of its step.
        BuildCanvas(KalnTutorialHud.Order - 1);
        Get<CanvasScaler>()!.WideReference = PageLayout.Wide;
        _backgroundFade = Shape.New<Image>("Dark", "", this).Stretch();
        (_backgroundFade.Sprite, _backgroundFade.Color, _backgroundFade.RaycastTarget) = (Sprite.White, default, false);
        _below = Shade("down", "ink/90", this, 0, 0, 0, 1400);
        // The whole screen is the button for the next line.
        _taps = Shape.New<HitArea>("UI/BattleEndScreen_Continue", "", this).Stretch().SceneObject;
        _taps.Add<Button>().Clicked.Add(HandleOnTapped);
        var hints = Shape.New<RectTransform>("Hints", "", this).Stretch();
        _hints = hints.SceneObject;
        // The hint has a ground of its own, so that the text of a button below it is not read with it.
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

    /// <summary>Puts the hints at the top. The lower corner has the button for the player's next action, which quick taps would press after the last line.</summary>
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

    /// <summary>Loads the speaker's picture, as that takes some frames and has to be there from the start.</summary>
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
        // The speaker lies behind the hints and the button.
        character.Transform.SiblingIndex = _below.Transform.SiblingIndex + 1 + _currentlyShownCharacters.Count;
        // Only speakers with a background of their own cover the page.
        if (line.SpeechBubbleStyle == TutorialSpeechBubbleStyle.Introscreen && !string.IsNullOrEmpty(line.BackgroundAssetName))
        {
            if (!_dialoguePartConfigs.Take(index).Any(it => it.BackgroundAssetName == line.BackgroundAssetName)) KalnViewLogger.Log($"[TutorialPopupDialogue] - Starting loading of background {line.BackgroundAssetName}", LogTopic.Tutorial, LogLevel.Info);
            if (KalnAssets.LoadAsset<Sprite>(NamingConventions.Units.TutorialBackgroundPrefab(line.BackgroundAssetName), GetAssetBundleGroup()) is { } background) character.SetBackgroundAsset(background);
        }
        // A line without a known speaker has no picture.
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

    /// <summary>Shows the next line while this one disappears.</summary>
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
        // The page is visible again now, so taps have to reach it.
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
