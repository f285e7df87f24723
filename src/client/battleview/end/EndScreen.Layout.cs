using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

// The sections from the headline to the rewards, with the buttons below them. Hidden sections take no space.
public abstract partial class EndScreen
{
    protected const float Width = 1032, Inner = Width - 48;
    /// <summary>The sorting order, which lies below that of popups.</summary>
    private const int Order = 830;
    private const int InRow = 6, RewardsInRow = 6, MostRewardsInRow = 8;
    protected const float RewardWidth = 150, RewardHeight = 158;
    private const float RewardSpacing = 14, RewardGap = 16, HeadlineSize = 150, BesideHeadline = 106;
    private const float ButtonsHeight = 132, PortraitWidth = 172, PortraitHeight = 238, PortraitGap = 18;

    internal Raycaster TapReceiver = null!;
    internal RelevantLiveEventsWidget RelevantLiveEventsWidget = null!;
    internal NamedEffects AnimateXpProgressSoundEffects = null!;
    internal VerticalLayout ContentLayoutGroup = null!;
    internal BattleEndUnitPortrait UnitPortraitTemplate = null!;
    internal RectTransform UnitPortraitContainer = null!, RewardsElementGroup = null!;
    internal BattleEndScreenRewardWidget RewardTemplate = null!;
    internal SceneObject machineOfWarSpacer = null!, NoHeroesDeployedText = null!, RewardsGroup = null!, NoLootReceivedText = null!, BlackStarsContainer = null!;
    internal SceneObject StarsContainer = null!, LightningVictoryRewardContainer = null!;
    internal TextLabel LightningVictoryRewardAmountText = null!;
    internal SceneObject[] Stars = [];

    private CanvasGroup _controlGroup = null!, _buttonsGroup = null!;
    private RectTransform? _headline;

    /// <summary>The row with the buttons.</summary>
    protected RectTransform Buttons { get; private set; } = null!;

    protected sealed override void OnCreated()
    {
        BuildCanvas(Order);
        Get<CanvasScaler>()!.WideReference = PageLayout.Wide;
        Shade("up", "night/85", this, 0, 1490);
        // An invisible area keeps taps from everything behind the screen, and lets them pass to its content.
        Shape.New<HitArea>("Behind", "", this).Stretch().RaycastTarget = true;
        var content = Shape.New<RectTransform>("Content", "", this).Stretch();
        content.SceneObject.Add<Canvas>();
        TapReceiver = content.SceneObject.Add<Raycaster>();
        _controlGroup = content.SceneObject.Add<CanvasGroup>();
        AnimateXpProgressSoundEffects = SceneObject.Add<NamedEffects>();
        AnimateXpProgressSoundEffects.effects.Add(UpdateXpState.CreateSound());

        BuildStage(content);
        var row = Shape.New<HorizontalLayout>("Buttons", "", ContentLayoutGroup).Size(Inner, ButtonsHeight);
        (row.Spacing, row.ExpandWidth, row.ExpandHeight) = (16, true, true);
        (Buttons, _buttonsGroup) = (row.RectTransform, row.SceneObject.Add<CanvasGroup>());
        Build();
        RelevantLiveEventsWidget = RelevantLiveEventsWidget.Create(ContentLayoutGroup.RectTransform, Inner);
        RelevantLiveEventsWidget.HasPopups = false;
        Buttons.SiblingIndex = int.MaxValue;
    }

    /// <summary>Has to add the sections from top to bottom, the buttons, and the steps of the animation.</summary>
    protected abstract void Build();

    // Sections
    /// <summary>Adds a large headline. Several headlines share the same place, and only one of them is shown.</summary>
    protected SceneObject BuildHeadline(string term, string color)
    {
        _headline ??= Shape.New<RectTransform>("Headline", "", _words).Size(Width, HeadlineSize);
        var place = Shape.New<RectTransform>(term, "", _headline).Stretch();
        var label = LabelExtensions.Term("Words", "display", place, Align.MiddleCenter, 0, 0, 0, HeadlineSize);
        label.Show(term);
        Headline(label, color);
        return place.SceneObject;
    }

    /// <summary>Adds the headline of a defeat, with an encouraging sentence below it.</summary>
    protected SceneObject[] BuildDefeat() => [BuildHeadline("UI/BattleEndScreen_Defeat", "enemy+30"), BuildSubtitle("UI/BattleResult_NoBlame").SceneObject];

    /// <summary>Adds a headline whose text changes.</summary>
    protected Localize BuildTitle()
    {
        _headline ??= Shape.New<RectTransform>("Headline", "", _words).Size(Width, HeadlineSize);
        var label = LabelExtensions.Term("Title", "display", _headline, Align.MiddleCenter, 0, 0, 0, HeadlineSize);
        Headline(label, "gold");
        return label;
    }

    /// <summary>Adds a sentence below the headline.</summary>
    protected Localize BuildSubtitle(string? term = null)
    {
        var label = Shape.New<Localize>("Subtitle", "body.center", _words).Size(Width, 44);
        label.Label.Rim();
        if (term != null) label.Show(term);
        return label;
    }

    protected void BuildStars()
    {
        const int size = 124;
        var row = Shape.New<RectTransform>("Stars", "", _words).Size(Width, size + 14);
        BlackStarsContainer = Shape.New<RectTransform>("Black", "", row).Stretch().SceneObject;
        Stars = new SceneObject[CampaignProgression.MAX_STARS];
        for (var i = 0; i < Stars.Length; i++)
        {
            // The middle star is larger and stands higher.
            var (x, y, width) = ((i - 1) * 142, i == 1 ? 8 : -10, i == 1 ? size + 14 : size - 14);
            Sign("star", "ink/70", BlackStarsContainer, Align.MiddleCenter, x, y, width + 4);
            var star = At(Shape.New<RectTransform>($"Star{i}", "", row), Align.MiddleCenter, x, y, width, width);
            Light("gold/50", star, Align.MiddleCenter, 0, 0, width * 2, width * 2);
            Sign("star", "ink", star, Align.MiddleCenter, 0, 0, width + 16);
            Sign("star", "gold", star, Align.MiddleCenter, 0, 0, width - 6);
            Stars[i] = star.SceneObject;
        }
        StarsContainer = row.SceneObject;
    }

    /// <summary>Adds a section, which is filled from top to bottom.</summary>
    /// <param name="style">The style of the section's frame; empty for a section without one.</param>
    protected VerticalLayout BuildSection(string name, string? titleTerm = null, string style = "")
    {
        var lines = Stack(ContentLayoutGroup, 10, style);
        lines.SceneObject.Name = name;
        (lines.Padding, lines.ChildAlignment, lines.ExpandWidth) = (style == "" ? new Edges(12, 12, 0, 0) : new Edges(12, 12, 12, 14), Align.UpperCenter, false);
        // The section keeps its width, however wide its rows are.
        var wish = lines.GetOrAddComponent<LayoutElement>();
        wish.MinWidth = wish.PreferredWidth = Inner + 24;
        if (titleTerm != null) Shape.New<Localize>("Title", "heading", lines).Size(Inner, 46).Show(titleTerm);
        return lines;
    }

    protected void BuildHeroes(string? titleTerm = null)
    {
        var section = BuildSection("Heroes", titleTerm);
        NoHeroesDeployedText = Note("UI/BattleEndScreen_NoHeroes", section);
        UnitPortraitTemplate = PoolableWidget.CreateTemplate<BattleEndUnitPortrait>(this, PortraitWidth, PortraitHeight);
        UnitPortraitContainer = BuildPortraits(section);
        machineOfWarSpacer = BuildSpacer(UnitPortraitContainer);
    }

    protected static RectTransform BuildPortraits(Component section)
    {
        var grid = Shape.New<GridLayout>("Portraits", "", section);
        (grid.CellSize, grid.Spacing, grid.Columns, grid.ChildAlignment) = (new(PortraitWidth, PortraitHeight), new(PortraitGap, 8), InRow, Align.UpperCenter);
        return grid.RectTransform;
    }

    /// <summary>Adds an empty object that marks where the machine of war follows.</summary>
    protected static SceneObject BuildSpacer(Component portraits) => Shape.New<RectTransform>("MachineOfWar", "", portraits).Place(Align.LowerRight, 0, 0).SceneObject;

    protected void ArrangeRewards() => ReserveRewards(RewardsElementGroup.Count(child => child.SceneObject.ActiveSelf && child.Get<PoolableWidget>() != null));

    /// <summary>Reserves space for the rewards, so that nothing moves when they appear. A few rewards more than a row usually holds are shown smaller in the same row.</summary>
    protected void ReserveRewards(int count)
    {
        var (grid, columns) = (RewardsElementGroup.Get<GridLayout>()!, count > MostRewardsInRow ? RewardsInRow : Math.Max(count, RewardsInRow));
        (grid.Columns, grid.ChildAlignment) = (columns, columns > RewardsInRow ? Align.UpperCenter : Align.UpperLeft);
        var rows = (count + columns - 1) / columns;
        RewardsElementGroup.Get<LayoutElement>()!.MinHeight = rows * (RewardHeight + RewardSpacing) - RewardSpacing;
        FitWidth(RewardsElementGroup, columns, RewardWidth, RewardGap);
        RewardsElementGroup.SceneObject.SetActive(count > 0);
    }

    private static void FitWidth(RectTransform grid, int columns, float width, float gap) => grid.LocalScale = new(MathF.Min(1, Inner / (columns * (width + gap) - gap)));

    protected static void ArrangePortraits(RectTransform portraits) => Arrange(portraits, InRow);

    /// <summary>Makes the portraits lower in groups that show no experience.</summary>
    private void FitPortraits()
    {
        foreach (var group in _unitPortraits.GroupBy(portrait => portrait.Transform.Parent!))
            group.Key.Get<GridLayout>()!.CellSize = new(PortraitWidth, group.Any(portrait => portrait.ShowsXp) ? PortraitHeight : PortraitHeight - BattleEndUnitPortrait.XpHeight);
    }

    /// <summary>Arranges the portraits in rows of about the same length.</summary>
    protected static void Arrange(RectTransform grid, int inRow)
    {
        var count = grid.Count(child => child.SceneObject.ActiveSelf && child.Get<PoolableWidget>() != null);
        var rows = Math.Max(1, (count + inRow - 1) / inRow);
        var columns = grid.Get<GridLayout>()!.Columns = Math.Max(1, (count + rows - 1) / rows);
        // A sixth portrait fits into the row if all are a little smaller.
        FitWidth(grid, columns, PortraitWidth, PortraitGap);
        grid.SceneObject.SetActive(count > 0);
    }

    /// <summary>The text that is shown when there are no rewards. Modes that give their rewards later say when.</summary>
    protected virtual string NothingWonTerm => "UI/BattleEndScreen_NoLoot";

    protected VerticalLayout BuildRewards()
    {
        var section = BuildSection("Rewards", "UI/BattleEndScreen_Rewards");
        RewardsGroup = section.SceneObject;
        NoLootReceivedText = Note(NothingWonTerm, section);
        var grid = Shape.New<GridLayout>("Loot", "", section);
        (grid.CellSize, grid.Spacing, grid.Columns, grid.ChildAlignment) = (new(RewardWidth, RewardHeight), new(RewardGap, RewardSpacing), RewardsInRow, Align.UpperLeft);
        RewardsElementGroup = grid.RectTransform;
        grid.SceneObject.Add<LayoutElement>().MinWidth = Inner;
        RewardTemplate = PoolableWidget.CreateTemplate<BattleEndScreenRewardWidget>(this, RewardWidth, RewardHeight);
        return section;
    }

    protected static SceneObject Note(string term, Component parent)
    {
        var note = Shape.New<Localize>("Note", "body.center", parent).Size(Inner, 64);
        note.Show(term);
        note.Label.Color = Theme.Color("muted");
        return note.SceneObject;
    }

    /// <summary>Adds the rewards of a lightning victory.</summary>
    protected void BuildLightningVictoryReward(Component section, Action<SceneObject> onTap)
    {
        // The progress bars of shards hang below their tiles, so the row is higher.
        var place = Shape.New<RectTransform>("LightningVictory", "", section).Size(Inner, 96);
        var row = At(Shape.New<Image>("Row", "row", place), Align.LowerCenter, 0, 0, Inner, 76);
        row.RaycastTarget = true;
        row.Tell(() => onTap(row.SceneObject));
        Sign("energy", "gold", row, Align.MiddleLeft, 18, 0, 52);
        LabelExtensions.Term("Title", "body", row, Align.MiddleLeft, 86, 0, 500, 50, Align.MiddleLeft).Show("UI/BattleEndScreen_LightningVictory");
        LightningVictoryRewardAmountText = Text("", "heading", row, Align.MiddleRight, -24, 0, 400, 56, Align.MiddleRight);
        LightningVictoryRewardAmountText.Color = Theme.Color("gold");
        LightningVictoryRewardContainer = place.SceneObject;
    }

    protected void PoseLightningVictory(float time) => LightningVictoryRewardContainer.Transform.LocalScale = Reveal.Pop(time / 0.35f, 1.25f);

    // Buttons
    /// <summary>Makes a button golden, which marks the player's most likely choice.</summary>
    protected static void SetPrimary(Button button, bool isPrimary)
    {
        button.Style(isPrimary ? "button.primary" : "button");
        button.GetInChildren<Localize>(inactive: true)[0].Label.Color = Theme.Color(isPrimary ? "goldText" : "text");
    }

    /// <param name="sign">The icon in front of the text; null for none.</param>
    protected Button BuildButton(string name, string style, string term, Action onTap, out Localize label, string? sign = null)
    {
        var button = Shape.New<Button>(name, style, Buttons);
        button.SceneObject.Add<LayoutElement>().PreferredHeight = ButtonsHeight;
        if (sign != null) Sign(sign, style == "button.primary" ? "goldText" : "text", button, Align.MiddleLeft, 26, 3, 56);
        label = LabelExtensions.Term("Label", "heading.center", button, Align.MiddleCenter, sign == null ? 0 : 24, 4, 330, 90);
        label.Label.Color = Theme.Color(style == "button.primary" ? "goldText" : "text");
        label.Show(term);
        button.Clicked.Add(onTap);
        return button;
    }

    /// <summary>Adds the price of a button below its text.</summary>
    /// <param name="kind">The kind of the price. Its amount is set by <see cref="ShowCost"/>.</param>
    protected static TextLabel Cost(Button button, Cost kind)
    {
        if (kind.IsForBattles) button.SceneObject.Add<ChosenFirst>();
        else button.SceneObject.Add<Irrevocable>();
        var cost = Panel("pill.low", button, Align.LowerCenter, 0, 14, 118, 44).NameAtRest(kind.Name);
        Sign(kind.Sign, cost, Align.MiddleLeft, 9, 0, 40);
        return Text("", "number", cost, Align.MiddleLeft, 54, 0, 58, 38);
    }

    /// <param name="amount">The amount; the price is hidden when it is 0.</param>
    protected static void ShowCost(TextLabel cost, int amount)
    {
        var place = cost.Transform.Parent!;
        cost.Text = $"{amount}";
        place.SceneObject.SetActive(amount > 0);
        var words = place.Parent!.GetInChildren<Localize>(inactive: true)[0].RectTransform;
        words.AnchoredPosition = new(words.AnchoredPosition.X, amount > 0 ? 26 : 4);
    }

    /// <summary>Adds a small round button to the upper right corner of a section or of the screen.</summary>
    protected static Button BuildInfoButton(EngineObject parent, Action<SceneObject> onTap, string sign = "info")
    {
        var button = Shape.New<Button>("Info", "button.plain", parent).Place(Align.UpperRight, -10, -8);
        button.RectTransform.SizeDelta = new(88, 88);
        Sign(sign, "muted+30", button, Align.MiddleCenter, 0, 2, 50);
        button.Tell(() => onTap(button.SceneObject));
        return button;
    }

    // Steps
    protected T AddState<T>(float seconds, Action<float>? pose = null, params ReadOnlySpan<(float At, string Method)> calls) where T : TimelineControlledScreenBaseState
    {
        var state = SceneObject.Add<T>();
        state.Timeline = Reveal.Timeline(SceneObject, seconds, pose, calls);
        return state;
    }

    /// <summary>Moves the headline down. The buttons are not visible yet.</summary>
    protected void PoseOpening(float time)
    {
        _buttonsGroup.Alpha = 0;
        if (_headline != null) _headline.LocalScale = Reveal.Pop(time / 0.3f, 1.6f);
    }

    protected void PoseStars(float time)
    {
        PoseOpening(time);
        for (var i = 0; i < Stars.Length; i++)
        {
            var begin = StarBegins(i);
            Stars[i].Transform.LocalScale = time < begin ? default : Reveal.Pop((time - begin) / 0.3f, 2.4f);
        }
    }

    protected void PoseButtons(float time) => _buttonsGroup.Alpha = Reveal.Fade(time, 0, 0.25f);
    protected static float StarBegins(int star) => 0.3f + star * 0.28f;

    private static void Headline(Localize label, string color)
    {
        label.Label.RectTransform.Stretch(BesideHeadline, 0, BesideHeadline, 0);
        label.Label.Rim(7).In(color);
        (label.Label.MinSize, label.Label.MaxSize) = (46, 150);
    }
}
