using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

// The layout: the state of the battle at the top, the player's choices and actions at the bottom, and the board between them
public sealed partial class KalnGameHud
{
    internal sealed record AutoPlayUI(Button AutoPlayDisabledButton, Button AutoPlayEnabledButton);
    internal sealed record LightningVictoryUI(TextLabel TurnsLeft, GameHudTurnsLeftCounter Turns, SceneObject Container, ClipPlayer ExitAnimation);

    private const float PanelHeight = BattleShape.PanelHeight, PanelMargin = BattleShape.Margin, ButtonsWidth = 354, HintWidth = 440, NoteWidth = ButtonsWidth + 20;

    internal EndTurnButton EndTurnButton = null!;
    internal DangerZoneButton _dangerZoneButton = null!;
    internal Button SettingsButton = null!, PauseButtonOnTop = null!;
    internal AutoPlayUI _autoPlay = null!;
    internal KalnAbilitySelectionHud _abilitySelectionHud = null!;
    internal KalnInfoBarHud _infoBar = null!;
    internal BattleStatusHud _status = null!;
    internal BattlePauseMenu _pauseMenu = null!;
    internal LightningVictoryUI _lightningVictory = null!;
    private Image _turnChangedPlate = null!;
    private Localize _turnChangedPopupText = null!, _prizeText = null!;
    private ClipPlayer _turnChangedPopupAnimation = null!, _prizeAnimation = null!;
    private RarityUpWidget _rarityUpWidget = null!;
    private EndBombardmentWidget _endBombardmentWidget = null!;
    private RectTransform _tileFlyoutsCanvas = null!;
    private GameObjectFromAssetBundle _gameCheatsContainer = null!;
    private Button _speedButton = null!;
    private SceneObject _isFaster = null!, _moveArrowLeft = null!, _moveArrowRight = null!;
    private TextLabel _speedText = null!, _autoPlayHint = null!;

    /// <summary>The panel at the lower edge with the info bar and the buttons.</summary>
    internal RectTransform LowerPanel => _infoBar.Transform.Parent!.RectTransform;

    /// <summary>The parts that the player has to read or tap, so that nothing may cover them.</summary>
    internal Component[] ReadParts => [LowerPanel, _abilitySelectionHud, EndTurnButton.InfoPanel!.Transform];

    internal int AbilitiesInSight => _abilitySelectionHud.SceneObject.ActiveInHierarchy ? _abilitySelectionHud.Buttons.Count : 0;

    /// <summary>The parts that rarely change, so that they may be covered for a moment.</summary>
    internal Component[] StatusParts => [.. _status.Plates, _lightningVictory.Container.Transform];

    /// <summary>The portraits, which always show the state of all units and can be tapped.</summary>
    internal Component Portraits => _status.Portraits;

    /// <summary>A short message about a state that its button shows all the time.</summary>
    internal Component PassingNote => _dangerZoneButton.Panel.Transform;

    private void Build()
    {
        if (Get<Canvas>() == null) SceneObject.Add<Canvas>();
        var scaler = GetOrAddComponent<CanvasScaler>();
        scaler.Expand = true;
        BattleShape.Scale(scaler);
        if (Get<Raycaster>() == null) SceneObject.Add<Raycaster>();

        _tileFlyoutsCanvas = Layer("TileFlyouts");
        _status = Layer("Status").SceneObject.Add<BattleStatusHud>();
        _status.Build(() => _gameModeHud?.Objective!, () => _gameModeHud?.ShowsRoundsLeft == true);
        // The ring is created first, so that the messages of the panel's buttons lie over it.
        BuildRing();
        var panel = At(Shape.New<RectTransform>("LowerPanel", "", this), Align.LowerCenter, 0, PanelMargin, 1048, PanelHeight);
        BattleShape.AtRight(panel);
        var plate = Shape.New<Image>("Plate", "panel", panel).Stretch();
        plate.RaycastTarget = true;
        _infoBar = At(Shape.New<RectTransform>("InfoBar", "", panel), Align.LowerLeft, 0, 0, KalnInfoBarHud.Width, PanelHeight).SceneObject.Add<KalnInfoBarHud>();
        _infoBar.Build(() => Deploying && !BattleShape.IsWide);
        (_infoBar.GetHint, _infoBar.IsHintUrgent) = (GetHint, () => _kalnGameViews is KalnGameViews { IsComputerWaiting: true });
        BuildButtons(panel);
        _autoPlayHint = Text("UI/BattleHUD_Hint_AutoPlay", "body.center", panel, Align.UpperRight, -24, -126, ButtonsWidth, 44, Align.MiddleCenter).In("muted");
        (_autoPlayHint.MinSize, _autoPlayHint.MaxSize) = (_autoPlayHint.FontSize * 0.6f, _autoPlayHint.FontSize);
        var shrinking = plate.SceneObject.Add<PanelPlate>();
        (shrinking.Small, shrinking.Content, shrinking.IsEmpty) = (new(ButtonsWidth + 48, 182), _infoBar.SceneObject.Add<CanvasGroup>(), () => IsLed && _infoBar.IsHidden && _infoBar.WayOut == null);
        BuildLightningVictory();

        var turn = Shape.New<RectTransform>("TurnChanged", "", this);
        _turnChangedPlate = Panel("card", turn, Align.MiddleCenter, 0, 0, 0, 0).Stretch();
        _turnChangedPopupText = Shape.New<Localize>("Text", "title.center", turn).Stretch(50, 4, 10, 4);
        _turnChangedPopupAnimation = HudClips.ComeAndGo(turn.SceneObject, 0.9f);
        var rarity = Popup("RarityUp", 1.8f);
        _rarityUpWidget = rarity.Player.SceneObject.Add<RarityUpWidget>();
        (_rarityUpWidget._rarityLabel, _rarityUpWidget._popupAnimation) = rarity;
        _rarityUpWidget._rarityFrame = At(Shape.New<Image>("Frame", "tile.common", rarity.Player), Align.MiddleCenter, 0, 0, 560, 150);
        _rarityUpWidget._rarityFrame.Transform.SiblingIndex = 1;
        var bombardment = Popup("EndBombardment", 1.6f);
        bombardment.Label.Term = "UI/BattleHUD_EndBombardment";
        _endBombardmentWidget = bombardment.Player.SceneObject.Add<EndBombardmentWidget>();
        _endBombardmentWidget._popupAnimation = bombardment.Player;

        (_prizeText, _prizeAnimation) = Popup("Prize", 1.8f);

        _gameCheatsContainer = At(Shape.New<RectTransform>("Cheats", "", this), Align.UpperLeft, 24, -380, 300, 470).SceneObject.Add<GameObjectFromAssetBundle>();

        _pauseMenu = Layer("PauseMenu").SceneObject.Add<BattlePauseMenu>();
        _pauseMenu.Build();
        _pauseMenu.SceneObject.SetActive(false);

        RectTransform Layer(string name) => Shape.New<RectTransform>(name, "", this).Stretch();
    }

    private void BuildButtons(Component panel)
    {
        var end = At(Shape.New<RectTransform>("EndTurn", "", panel), Align.LowerRight, -24, 24, ButtonsWidth, 124);
        EndTurnButton = end.SceneObject.Add<EndTurnButton>();
        var button = Shape.New<Button>("EndTurnButton", "button.primary", end).Text(HudTexts.Get("UI/BattleHUD_EndTurn").ToUpperInvariant()).Stretch();
        (EndTurnButton.Button, EndTurnButton.InfoPanel) = (button.SceneObject, Question("UI/BattleHUD_EndTurn_Confirm"));
        EndTurnButton.Indicator = Around(button, 6);
        var time = Shape.New<Image>("TimeLeft", "shade", button);
        time.GetOrAddComponent<LayoutElement>().Ignore = true;
        (time.RaycastTarget, time.Transform.SiblingIndex) = (false, 0);
        EndTurnButton.TimeLeft = time.Stretch(8, 8, 8, 8).RectTransform;
        button.Clicked.Add(EndTurnButton.OnTap);
        EndTurnButton.SetConfirmationMode(false);
        EndTurnButton.SetVisible(false);

        (SettingsButton, _) = Small("Pause", "pause", 0, () => ShowPauseMenu(animate: true));
        (PauseButtonOnTop, _) = Small("PauseOnTop", "pause", 0, () => ShowPauseMenu(animate: true));
        _autoPlay = new(Auto("AutoPlayOff", OnEnableAutoPlayPressed), Auto("AutoPlayOn", OnDisableAutoPlayPressed, "button.green"));
        _autoPlay.AutoPlayDisabledButton.TellAtRest(() => Tell(_autoPlay.AutoPlayDisabledButton, "UI/BattleHUD_AutoPlay_Tooltip"), opensByHold: true);
        (_speedButton, var speedSign) = Small("Speed", "fast", 1, OnSpeedPressed);
        _speedButton.TellAtRest(() => Tell(_speedButton, "UI/BattleHUD_Speed_Tooltip"), opensByHold: true);
        speedSign.SceneObject.SetActive(false);
        _isFaster = Around(_speedButton, 4);
        _speedText = Text("x1", "heading.center", _speedButton, Align.MiddleCenter, 0, 3, 80, 60, Align.MiddleCenter);

        var (danger, _) = Small("DangerZone", "warning", 3, () => _dangerZoneButton.OnTap());
        danger.TellAtRest(() => Tell(danger, "UI/BattleHUD_DangerZone_Tooltip"), opensByHold: true);
        _dangerZoneButton = danger.SceneObject.Add<DangerZoneButton>();
        _dangerZoneButton.Indicator = Around(danger, 4);
        // The message stands beside the info bar, which may be open.
        var note = Panel("card", panel, Align.LowerRight, -14, PanelHeight + 16, NoteWidth, 128);
        (_dangerZoneButton.Panel, _dangerZoneButton.PanelHideAnimation) = (note.SceneObject, HudClips.ComeAndGo(note.SceneObject, 3.5f));
        _dangerZoneButton.PanelText = Text("", "body.center", note, Align.MiddleCenter, 0, 0, NoteWidth - 24, 116, Align.MiddleCenter);
        _dangerZoneButton.PanelText.Wrap = true;
        // The message is raised, so that it doesn't cover the text about the chosen ability.
        _dangerZoneButton.GetLift = () => !BattleShape.IsWide && AbilitiesInSight > 0 ? AbilitySelectionHudImage.Size + _abilitySelectionHud.HeightOfThreat : 0;
        _dangerZoneButton.Show(HandleOnZoneOfTerrorToggle);
        (_moveArrowLeft, _moveArrowRight) = (Arrow("left", Align.MiddleLeft, 12, ArrowPosition.Left), Arrow("right", Align.MiddleRight, -12, ArrowPosition.Right));
        // Both messages have the same place, and the question is more important.
        EndTurnButton.InfoPanel.Transform.SiblingIndex = int.MaxValue;

        void Tell(Component button, string term) => TooltipManager?.ShowDescription(button.SceneObject, ArrowPosition.Down, text => text.Show(term));

        SceneObject Question(string term)
        {
            var question = Panel("card", panel, Align.LowerRight, -14, PanelHeight + 16, HintWidth, 96);
            Text(HudTexts.Get(term), "body.center", question, Align.MiddleCenter, 0, 0, HintWidth - 24, 84, Align.MiddleCenter).Wrap = true;
            return question.SceneObject;
        }

        // The button has a text, because an icon would only say that something is running.
        Button Auto(string name, Action onTap, string style = "button")
        {
            var (auto, sign) = Small(name, "play", 2, onTap, style);
            sign.SceneObject.SetActive(false);
            auto.Role = this;
            var label = Text(HudTexts.Get("UI/BattleHUD_AutoPlay").ToUpperInvariant(), "heading.center", auto, Align.MiddleCenter, 0, 3, 62, 60, Align.MiddleCenter);
            (label.Wrap, label.MinSize, label.MaxSize) = (false, label.FontSize * 0.5f, label.FontSize);
            return auto;
        }

        SceneObject Arrow(string sign, Align side, float x, ArrowPosition direction)
        {
            var arrow = At(Shape.New<Button>("MoveArrow", "button", this), side, x, 0, 64, 96);
            arrow.Clicked.Add(() => MoveArrowTapped?.Invoke(direction));
            Sign(sign, "text", arrow, Align.MiddleCenter, 0, 3, 40);
            arrow.SceneObject.SetActive(false);
            return arrow.SceneObject;
        }

        // Adds a small button. Four of them share the width, counted from the right.
        (Button Button, Image Sign) Small(string name, string sign, int place, Action onTap, string style = "button")
        {
            var small = At(Shape.New<Button>(name, style, panel), Align.UpperRight, PlaceOf(place).X, PlaceOf(place).Y, 84, 96);
            small.Clicked.Add(onTap);
            return (small, Sign(sign, "text", small, Align.MiddleCenter, 0, 3, 46));
        }
    }

    /// <summary>The position of a small button, counted from the right.</summary>
    private static Vector2 PlaceOf(int place) => new(-24 - place * 90, -22);

    /// <summary>Adds a frame around a button, which the layout of its content ignores.</summary>
    private static SceneObject Around(Button button, float distance)
    {
        var frame = Shape.New<Image>("Indicator", "frame.highlight", button);
        frame.GetOrAddComponent<LayoutElement>().Ignore = true;
        frame.RaycastTarget = false;
        return frame.Stretch(-distance, -distance, -distance, -distance).SceneObject;
    }

    private void BuildRing()
    {
        var place = Shape.New<RectTransform>("PlaceOfAbilities", "", this).Stretch();
        var ring = At(Shape.New<RectTransform>("Abilities", "", place), Align.LowerCenter, 0, PanelMargin + PanelHeight + 6, 1020, AbilitySelectionHudImage.Size);
        _abilitySelectionHud = ring.SceneObject.Add<KalnAbilitySelectionHud>();
        // The ring is moved above an open info bar, which would cover it.
        _abilitySelectionHud.GetLift = () => BattleShape.IsWide ? 0 : MathF.Max(0, _infoBar.OpenHeight - PanelHeight);
        var threat = Panel("card.enemy", ring, Align.UpperRight, 0, KalnAbilitySelectionHud.ThreatHeight, 0, KalnAbilitySelectionHud.ThreatHeight - 10);
        threat.RaycastTarget = true;
        Sign("warning", "enemy+35", threat, Align.MiddleLeft, 16, 1, 34);
        _abilitySelectionHud.Threat = Text("", "body", threat, Align.MiddleLeft, 60, 1, 0, 46);
        threat.SceneObject.SetActive(false);
        var text = Panel("card.ability", ring, Align.MiddleRight, 0, 0, KalnAbilitySelectionHud.PlateWidth, 96);
        // Taps on the text must not reach the board behind it.
        text.RaycastTarget = true;
        _abilitySelectionHud.AbilityName = Text("", "heading", text, Align.UpperLeft, 22, -8, KalnAbilitySelectionHud.PlateWidth - KalnAbilitySelectionHud.PlateEdges, 50);
        _abilitySelectionHud.AbilityHint = Text("", "body", text, Align.LowerLeft, 22, 10, KalnAbilitySelectionHud.PlateWidth - KalnAbilitySelectionHud.PlateEdges, 38);
        _abilitySelectionHud.AbilityHint.Color = Theme.Color("violet+45");
        // Warnings begin with the name of an enemy, which may be long, so the text can shrink.
        foreach (var line in (TextLabel[])[_abilitySelectionHud.AbilityName, _abilitySelectionHud.AbilityHint]) (line.MinSize, line.MaxSize) = (line.FontSize * 0.6f, line.FontSize);
        BattleShape.AtLeft(ring, PanelMargin + 8, _abilitySelectionHud.Arrange);
        ring.SceneObject.SetActive(false);
    }

    private void BuildLightningVictory()
    {
        var place = Shape.New<RectTransform>("LightningVictory", "", this).SceneObject;
        // This display stands beside the panel that tells whose turn it is. Below that panel it would cover the enemies during the preparation.
        BattleShape.Follow(place.Transform,
            _ => At(place.Transform, BattleShape.HasCorners ? Align.UpperRight : Align.UpperCenter, BattleShape.HasCorners ? 136 - BattleShape.CornerWidth - BattleShape.Spare.Right : 356, BattleShape.HasCorners
                ? -30 : -32, 124, 68));
        var chip = Shape.New<Button>("Chip", "card", place).Stretch();
        chip.Tell(() => HandleLightningVictoryTapped(place));
        Sign("energy", "gold", chip, Align.MiddleLeft, 14, 5, 42);
        var label = Text("", "number.center", chip, Align.MiddleRight, -10, 5, 60, 44, Align.MiddleCenter);
        var turns = At(Shape.New<RectTransform>("Turns", "", chip), Align.LowerCenter, 0, 9, 100, 6).SceneObject.Add<GameHudTurnsLeftCounter>();
        var exit = place.Add<ClipPlayer>();
        exit.Clip = new("Exit", 0.5f) { Pose = (transform, time) => transform.LocalScale = new(1 - time * 2, 1 - time * 2, 1) };
        _lightningVictory = new(label, turns, place, exit);
        place.SetActive(false);
    }

    /// <summary>Marks both buttons that open the menu, through which the player leaves with the prize. They don't leave at once, so a wrong tap does no harm.</summary>
    private void MarkWayOut(bool isMarked)
    {
        SettingsButton.Style(isMarked ? "button.green" : "button");
        _infoBar.WayOut = isMarked ? ShowSettingsIfButtonVisible : null;
    }

    /// <summary>Adds a large text across the board.</summary>
    private (Localize Label, ClipPlayer Player) Popup(string name, float seconds)
    {
        var place = At(Shape.New<RectTransform>(name, "", this), Align.MiddleCenter, 0, 120, 1080, 190);
        Panel("scrim", place, Align.MiddleCenter, 0, 0, 1080, 170);
        var label = Shape.New<Localize>("Text", "display", place);
        At(label, Align.MiddleCenter, 0, 0, 1000, 150);
        return (label, HudClips.ComeAndGo(place.SceneObject, seconds));
    }
}
