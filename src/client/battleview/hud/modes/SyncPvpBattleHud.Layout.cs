/*
 * Creates the widgets of the live match display and stores them in the fields that the event
 * handlers use. Build makes the border and both player cards first, because the chips for the
 * emotes are attached to those cards, and then the buttons, the connection panel, the developer
 * details and the choice of emotes. SyncPvpBattleHudPlayerContainer.Create builds one card and
 * mirrors it for the enemy. Offsets grow upwards and to the right, so a part aligned to the top
 * has a negative y.
 */
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

// The layout: both players stand beside the round, with their messages below them
public sealed partial class SyncPvpBattleHud
{
    /// <summary>The number of emotes that players can send to each other.</summary>
    private const int Emotes = 6;
    /// <summary>
    /// The cards start at -22 and are 136 high, so they end at -158. This leaves 8 units between
    /// them and whatever is placed here.
    /// </summary>
    private const float BelowPlayers = -166;

    /// <summary>The height of the display above the board in a wide window, in units of the interface. It includes the round between the players or the portraits below them.</summary>
    public static float HeightInWide => BattleShape.HasCorners ? 146 : 104;

    /// <summary>Places both players beside their units.</summary>
    protected override void Arrange(RectTransform place) => BattleShape.BesideBoard(place);

    /// <summary>
    /// Fills the fields that are declared as null!, so it has to run before Init, Setup or Show
    /// touches them. A part that is attached to another one must be created after it.
    /// </summary>
    protected override void Build()
    {
        FlashingBorderAnimation = BuildBorder();
        FriendlyPlayer = SyncPvpBattleHudPlayerContainer.Create(Place, isFriendly: true);
        EnemyPlayer = SyncPvpBattleHudPlayerContainer.Create(Place, isFriendly: false);
        OwnSpeechBubblesButton = Chip("chat", "text", FriendlyPlayer, Align.LowerLeft, HandleOnFriendlyPortraitTapped);
        EnemySpeechBubbleEnabled = Chip("chat", "text", EnemyPlayer, Align.LowerRight, HandleOnEnemyPortraitTapped);
        // Both enemy chips have the same place and the same handler. MuteOpponent keeps one of
        // them active, so the visible sign tells whether the enemy's emotes are muted.
        EnemySpeechBubbleDisabled = Chip("close", "enemy+30", EnemyPlayer, Align.LowerRight, HandleOnEnemyPortraitTapped);
        (OwnSpeechBubbleContainer, OwnSpeechBubbleText) = Bubble("Own", "card.own", Align.UpperLeft, 24);
        (EnemySpeechBubbleContainer, EnemySpeechBubbleText) = Bubble("Enemy", "card.enemy", Align.UpperRight, -24);

        var info = At(Shape.New<Button>("Rules", "button", Place), Align.UpperCenter, 0, BelowPlayers, 72, 68);
        // In a wide window the button stands beside the round, because the board is below it.
        BattleShape.Follow(info, isWide => info.RectTransform.AnchoredPosition = isWide ? new(142, -52) : new(0, BelowPlayers));
        Sign("info", "cyan+45", info, Align.MiddleCenter, 0, 3, 42);
        info.Clicked.Add(() => HandleOnInfoButtonTapped(info.SceneObject));
        info.TellAtRest(() => HandleOnInfoButtonTapped(info.SceneObject));
        // The button replaces the one that pauses other battles.
        var settings = At(Shape.New<Button>("Settings", "button", this), Align.LowerCenter, 458, 188, 84, 96);
        Sign("settings", "text", settings, Align.MiddleCenter, 0, 3, 46);
        settings.Clicked.Add(HandleOnSettingsButtonTapped);
        BattleShape.AtRight(settings);

        // ShowAbsence switches this panel on and off and writes its text. Later code finds it only
        // through the two Connectivity fields.
        var connection = Panel("scrim", this, Align.MiddleCenter, 0, 330, 1080, 96);
        ConnectivityContainer = connection.SceneObject;
        ConnectivityText = LabelExtensions.Term("Words", "heading.center", connection, Align.MiddleCenter, 30, 0, 900, 80);
        ConnectivityText.Label.Color = Theme.Color("enemy+35");
        Sign("offline", "enemy+35", connection, Align.MiddleLeft, 150, 0, 62);

        var debug = Shape.New<RectTransform>("Debug", "", this);
        At(debug, Align.UpperCenter, 0, 0, 1040, 22);
        DebugInfoContainer = debug.SceneObject;
        ConfigIdBattleHashText = Small(Align.MiddleLeft);
        MatchTokenText = Small(Align.MiddleRight);
        // Show decides whether this container is active. At 156 units it holds two buttons of 72
        // with a gap of 12 between them.
        DeveloperButtons = At(Shape.New<RectTransform>("Developer", "", this), Align.UpperCenter, 0, BelowPlayers - 84, 156, 68).SceneObject;
        foreach (var (sign, side, onTap) in ((string, Align, Action)[])[("broken", Align.MiddleLeft, HandleOnFakeDiscrepancy), ("script", Align.MiddleRight, HandleOnUploadLogs)])
        {
            var button = At(Shape.New<Button>(sign, "button", DeveloperButtons), side, 0, 0, 72, 68);
            Sign(sign, "violet+45", button, Align.MiddleCenter, 0, 3, 40);
            button.Clicked.Add(onTap);
        }
        BuildChoices();
        // A part that must make room while only the player's own time is shown belongs in this
        // list. EnableRenderingOfEverything activates each entry again, whatever its earlier
        // state, so parts with their own visibility rules don't fit here.
        ThingsToDisableWhenOnlyOwnTimeShouldBeShown = [info.SceneObject, DebugInfoContainer];

        TextLabel Small(Align side)
        {
            var label = Text("", "caption", debug, side, 0, 0, 800, 22, side);
            label.FontSize = 16;
            return label;
        }
    }

    /// <summary>
    /// Places a chip at a lower corner of a card, 90 units inwards: to the right from LowerLeft, to
    /// the left from any other corner. The tap handler is on the plate, not on the sign.
    /// </summary>
    private static SceneObject Chip(string sign, string color, Component player, Align corner, Action onTap)
    {
        var chip = Panel("plate", player, corner, corner == Align.LowerLeft ? 90 : -90, -10, 50, 46).Tap(onTap);
        Sign(sign, color, chip, Align.MiddleCenter, 0, 0, 28);
        return chip.SceneObject;
    }

    /// <summary>
    /// Returns the bubble together with its text, since ShowBubble needs both: it sets the text
    /// first and then activates the object.
    /// </summary>
    private (SceneObject, Localize) Bubble(string name, string style, Align corner, float x)
    {
        var bubble = Panel(style, Place, corner, x, BelowPlayers, 400, 96);
        bubble.SceneObject.Name = name + "Bubble";
        return (bubble.SceneObject, LabelExtensions.Term("Words", "heading.center", bubble, Align.MiddleCenter, 0, 0, 376, 80));
    }

    /// <summary>
    /// Builds the grid with two columns. With six emotes the panel is 330 * 2 + 12 * 3 = 696 wide
    /// and 100 * 6 / 2 + 12 = 312 high. An odd number of emotes would need the height rounded up to
    /// a full row.
    /// </summary>
    private void BuildChoices()
    {
        const float width = 330, height = 88, gap = 12;
        var panel = Panel("panel", Place, Align.UpperLeft, 24, BelowPlayers, width * 2 + gap * 3, (height + gap) * Emotes / 2 + gap);
        panel.RaycastTarget = true;
        OwnSpeechBubblesContainer = panel.SceneObject;
        for (var i = 0; i < Emotes; i++)
        {
            // The index is copied because the lambda would otherwise share the loop variable and
            // send 6 for each button. The remainder of i / 2 gives the column and the whole
            // quotient the row: i = 3 lands at x = 12 + 342 = 354 and y = -12 - 100 = -112.
            var (index, button) = (i, At(Shape.New<Button>($"Emote{i}", "button", panel), Align.UpperLeft, gap + i % 2 * (width + gap), -gap - i / 2 * (height + gap), width, height));
            LabelExtensions.Term("Words", "body.center", button, Align.MiddleCenter, 0, 3, width - 20, height - 16).Show($"UI/SyncPvp_SpeechBubble_{i}");
            button.Clicked.Add(() => HandleOnSpeechBubbleTapped(index));
        }
    }

    /// <summary>Adds a red light at the screen's edge, which fades.</summary>
    private ClipPlayer BuildBorder()
    {
        var border = Shape.New<Image>("Border", "frame.alarm", this).Stretch(-8, -8, -8, -8);
        // The border covers the whole screen, so it must not catch the taps meant for the parts
        // below it.
        border.RaycastTarget = false;
        border.SceneObject.Add<CanvasGroup>();
        var player = border.SceneObject.Add<ClipPlayer>();
        // The opacity rises from 0.15 at the start over 0.575 at 0.25 seconds to 1 at the end. The
        // pose reads the CanvasGroup on each call, so that component must stay on the border.
        // OnFrame chooses how the clip repeats.
        player.Clip = new("Flash", 0.5f) { Pose = (transform, time) => transform.SceneObject.Get<CanvasGroup>()!.Alpha = 0.15f + 0.85f * time / 0.5f };
        return player;
    }
}

public sealed partial class SyncPvpBattleHudPlayerContainer
{
    /// <summary>
    /// The other measures of the card derive from these. The avatar takes 14 + 108 = 122 units from
    /// the outer edge, and the text column starts 16 units further in.
    /// </summary>
    private const float Width = 428, Height = 136, Avatar = 108;
    private const int VictoryPoints = 5;

    /// <param name="isFriendly">Whether it is the player himself, who stands on the left in blue.</param>
    public static SyncPvpBattleHudPlayerContainer Create(EngineObject parent, bool isFriendly)
    {
        // The factor side mirrors the horizontal offsets: 24 * side is 24 from the left edge for
        // the player and -24 from the right edge for the enemy. Alignments have no sign, so they
        // are chosen separately.
        var (corner, side) = isFriendly ? (Align.UpperLeft, 1) : (Align.UpperRight, -1);
        var (start, end) = isFriendly ? (Align.UpperLeft, Align.UpperRight) : (Align.UpperRight, Align.UpperLeft);
        var place = At(Shape.New<RectTransform>(isFriendly ? "FriendlyPlayer" : "EnemyPlayer", "", parent), corner, 24 * side, -22, Width, Height);
        var it = place.SceneObject.Add<SyncPvpBattleHudPlayerContainer>();
        Shape.New<Image>("Card", isFriendly ? "card.own" : "card.enemy", place).Stretch();
        var frame = Shape.New<Image>("YourTurn", "frame.highlight", place).Stretch(-6, -6, -6, -6);
        frame.RaycastTarget = false;
        it.YourTurnIndicator = frame.SceneObject;

        // Only the content of the card becomes pale, not the card itself.
        var content = Shape.New<RectTransform>("Content", "", place).Stretch();
        it.ImageDisabler = content.SceneObject.Add<ImageDisabler>();
        it.AvatarPrefab = PoolableWidget.CreateTemplate<PlayerAvatarWidget>(it, Avatar, Avatar);
        it.AvatarContainer = Slot("Avatar", content, isFriendly ? Align.MiddleLeft : Align.MiddleRight, 14 * side, 0, Avatar, Avatar);
        // The column starts at 138 and is 428 - 108 - 46 = 274 wide, so it ends at 412, 16 units
        // before the card's inner edge. The name gets 92 units less, which leaves room for the
        // time.
        var (x, width) = ((Avatar + 30) * side, Width - Avatar - 46);
        it.NameText = Text("", "body", content, start, x, -4, width - 92, 44, isFriendly ? Align.MiddleLeft : Align.MiddleRight);
        // Long names get two lines with smaller letters.
        (it.NameText.Ellipsis, it.NameText.Wrap, it.NameText.MinSize, it.NameText.MaxSize, it.NameText.LineSpacing) = (true, true, 18, it.NameText.FontSize, 0.85f);
        it.ProgressBarTurnText = Time("text");
        // Both times occupy the same spot and differ in colour, so their texts would overlap if
        // both were filled.
        it.ProgressBarBankText = Time("enemy+35");
        var empty = Sign("sand", "enemy+35", content, end, -18 * side, -8, 40).SceneObject;
        it.ProgressBarTurn = TimeBar("clock", -50, 16);
        it.ProgressBarBank = TimeBar("sand", -74, 12);
        var points = At(Shape.New<RectTransform>("Points", "", content), isFriendly ? Align.LowerLeft : Align.LowerRight, x, 6, VictoryPoints * 42, 36);
        // Points are added from the outer edge inwards, so the list's order is the order on the
        // card. Steps of 42 with widgets of 38 leave gaps of 4.
        for (var i = 0; i < VictoryPoints; i++)
            it.VictoryPointWidgets.Add(SyncPvpVictoryPointWidget.Create(points, isFriendly ? Align.MiddleLeft : Align.MiddleRight, i * 42 * side, 0, 38));
        it.VictoryPointTimeline = points.SceneObject.Add<UIPunchAnimation>();
        it.VictoryPointLostTimeline = points.SceneObject.Add<ClipPlayer>();
        // Lost points shiver.
        it.VictoryPointLostTimeline.Clip = new("Lost", 0.5f) { Pose = (transform, time) => transform.LocalAngles = new(0, 0, 6 * MathF.Sin(time * 40) * (0.5f - time) * 2) };
        (it.ToShowWhenAllTimersHitZero, it.ToHideWhenAllTimersHitZero) = ([empty], [it.ProgressBarBank.SceneObject]);
        return it;

        // The bars have the icons that stood for these times before the match. They don't use the colours of health and armour, to avoid confusion.
        RectProgressBar TimeBar(string sign, float y, float height)
        {
            const float size = 26, gap = 8;
            // The icon is raised by half the difference in height to share the bar's centre line.
            // For the turn bar that is (26 - 16) / 2 = 5: the icon spans -45 to -71 and the bar
            // -50 to -66, both centred at -58.
            Sign(sign, "text", content, start, x, y + (size - height) / 2, size);
            return RectProgressBar.Create(content, start, x + (size + gap) * side, y, width - size - gap, height, "bar.fill.pale");
        }

        TextLabel Time(string color)
        {
            var label = Text("", "heading", content, end, -14 * side, -4, 96, 46, isFriendly ? Align.MiddleRight : Align.MiddleLeft);
            label.Color = Theme.Color(color);
            return label;
        }
    }
}
