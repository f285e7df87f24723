#nullable disable annotations
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

// The sections from the headline to the rewards, and what to do next below them. What is switched off takes no place.
public abstract partial class EndScreen
{
    protected const float Width = 1032, Inner = Width - 48;
    private const int Order = 890, InRow = 5, RewardsInRow = 6;
    protected const float RewardWidth = 150, RewardHeight = 158;
    private const float RewardSpacing = 14;
    private const float ButtonsHeight = 132, PortraitWidth = 186, PortraitHeight = 326;

    internal Raycaster TapReceiver;
    internal RenderScreenToUIImage RenderScreenToUiImage;
    internal RelevantLiveEventsWidget RelevantLiveEventsWidget;
    internal NamedEffects AnimateXpProgressSoundEffects;
    internal VerticalLayout ContentLayoutGroup;
    internal BattleEndUnitPortrait UnitPortraitTemplate;
    internal RectTransform UnitPortraitContainer, RewardsElementGroup;
    internal BattleEndScreenRewardWidget RewardTemplate;
    internal SceneObject machineOfWarSpacer, NoHeroesDeployedText, RewardsGroup, NoLootReceivedText, StarsContainer, BlackStarsContainer,
        LightningVictoryRewardContainer;
    internal TextLabel LightningVictoryRewardAmountText;
    internal SceneObject[] Stars = [];

    private CanvasGroup _controlGroup, _buttonsGroup;
    private RectTransform _headline;

    /// <summary>Where the buttons stand side by side.</summary>
    protected RectTransform Buttons { get; private set; }

    protected sealed override void OnCreated()
    {
        BuildCanvas(Order);
        Get<CanvasScaler>()!.WideReference = PageLayout.Wide;
        var board = Shape.New<RawImage>("Board", "", this).Stretch();
        board.Color = new(0.72f, 0.76f, 0.9f);
        RenderScreenToUiImage = board.SceneObject.Add<RenderScreenToUIImage>();
        // It also keeps taps from what lies behind, while the content takes none.
        var shade = Shape.New<Image>("Shade", "scrim", this).Stretch();
        (shade.Color, shade.RaycastTarget) = (Theme.Color("night/55"), true);
        shade.SceneObject.Add<Button>().Clicked.Add(HurryReveal);
        var content = Shape.New<RectTransform>("Content", "", this).Stretch();
        content.SceneObject.Add<Canvas>();
        TapReceiver = content.SceneObject.Add<Raycaster>();
        _controlGroup = content.SceneObject.Add<CanvasGroup>();
        AnimateXpProgressSoundEffects = SceneObject.Add<NamedEffects>();
        AnimateXpProgressSoundEffects.effects.Add(new()
        {
            name = UpdateXpState.ANIMATE_XP_PROGRESS_SOUND_EFFECT, looping = true, soundComponents = [new() { soundEvent = new() { wwiseEvent = "meterFillLoop" }, stopOnEffectStop = true }],
        });

        BuildColumns(content);
        var row = Shape.New<HorizontalLayout>("Buttons", "", content);
        (row.Spacing, row.ExpandWidth, row.ChildAlignment) = (20, true, Align.MiddleCenter);
        (Buttons, _buttonsGroup) = (row.RectTransform, row.SceneObject.Add<CanvasGroup>());
        Build();
        RelevantLiveEventsWidget = RelevantLiveEventsWidget.Create(ContentLayoutGroup.RectTransform, Inner);
        _detailSections = [.. ContentLayoutGroup.RectTransform.Skip(_firstDetail).Select(section => section.RectTransform)];
        SceneObject.Add<ShapeFollower>().Arrange = _ => ArrangeColumns();
        ArrangeColumns();
    }

    /// <summary>Adds the sections from above to below, the buttons, and the steps of the reveal.</summary>
    protected abstract void Build();

    // Sections
    /// <summary>Large words; several stand in the same place, and only one is switched on.</summary>
    protected SceneObject BuildHeadline(string term, string color, string sign = null)
    {
        _headline ??= Shape.New<RectTransform>("Headline", "", ContentLayoutGroup).Size(Width, 138);
        var place = Shape.New<RectTransform>(term, "", _headline).Stretch();
        var label = LabelExtensions.Term("Words", "display", place, Align.MiddleCenter, 0, 0, 860, 138);
        label.Show(term);
        Headline(label, color);
        // Long words reach as far as the signs.
        label.RectTransform.SizeDelta = new(sign == null ? 760 : 620, 138);
        if (sign != null)
            foreach (var side in (ReadOnlySpan<int>)[-1, 1]) Sign(sign, color, place, Align.MiddleCenter, side * 350, 2, 68);
        return place.SceneObject;
    }

    /// <summary>A headline that tells something else each time.</summary>
    protected Localize BuildTitle(string style = "display", float height = 138)
    {
        var label = Shape.New<Localize>("Title", style, ContentLayoutGroup).Size(Width, height);
        (label.Label.Alignment, label.Label.Wrap) = (Align.MiddleCenter, style != "display");
        if (style == "display") Headline(label, "gold");
        return label;
    }

    protected void BuildStars()
    {
        const int size = 178;
        var row = Shape.New<RectTransform>("Stars", "", ContentLayoutGroup).Size(Width, size + 26);
        BlackStarsContainer = Shape.New<RectTransform>("Black", "", row).Stretch().SceneObject;
        Stars = new SceneObject[BattleEndScreen.MaxStars];
        for (var i = 0; i < Stars.Length; i++)
        {
            // The middle one is larger and stands higher.
            var (x, y, width) = ((i - 1) * 206, i == 1 ? 10 : -10, i == 1 ? size + 26 : size);
            Sign("star", "ink/80", BlackStarsContainer, Align.MiddleCenter, x, y, width);
            var star = At(Shape.New<RectTransform>($"Star{i}", "", row), Align.MiddleCenter, x, y, width, width);
            Sign("star", "ink", star, Align.MiddleCenter, 0, 0, width + 16);
            Sign("star", "gold", star, Align.MiddleCenter, 0, 0, width - 4);
            Stars[i] = star.SceneObject;
        }
        StarsContainer = row.SceneObject;
    }

    /// <summary>A framed part of the column with a title, filled from above to below.</summary>
    protected VerticalLayout BuildSection(string name, string titleTerm = null, string style = "card")
    {
        var card = Shape.New<Image>(name, style, ContentLayoutGroup);
        var wish = card.SceneObject.Add<LayoutElement>();
        wish.MinWidth = wish.PreferredWidth = Width;
        var lines = card.SceneObject.Add<VerticalLayout>();
        (lines.Padding, lines.Spacing, lines.ChildAlignment) = (new Edges(24, 24, 14, 18), 10, Align.UpperCenter);
        if (titleTerm != null)
        {
            var title = Shape.New<Localize>("Title", "heading", lines).Size(Inner, 46);
            title.Show(titleTerm);
            title.Label.Color = Theme.Color("muted+20");
        }
        return lines;
    }

    protected void BuildHeroes()
    {
        _firstDetail = ContentLayoutGroup.RectTransform.Count();
        var section = BuildSection("Heroes", "UI/BattleEndScreen_Heroes");
        NoHeroesDeployedText = Note("UI/BattleEndScreen_NoHeroes", section);
        UnitPortraitTemplate = PoolableWidget.CreateTemplate<BattleEndUnitPortrait>(this, PortraitWidth, PortraitHeight);
        UnitPortraitContainer = BuildPortraits(section);
        machineOfWarSpacer = BuildSpacer(UnitPortraitContainer);
    }

    protected static RectTransform BuildPortraits(Component section)
    {
        var grid = Shape.New<GridLayout>("Portraits", "", section);
        (grid.CellSize, grid.Spacing, grid.Columns, grid.ChildAlignment) = (new(PortraitWidth, PortraitHeight), new(13, 8), InRow, Align.UpperCenter);
        return grid.RectTransform;
    }

    /// <summary>Marks where a machine follows; it needs no place of its own.</summary>
    protected static SceneObject BuildSpacer(Component portraits) => Shape.New<RectTransform>("MachineOfWar", "", portraits).Place(Align.LowerRight, 0, 0).SceneObject;

    protected void ArrangeRewards() => Arrange(RewardsElementGroup, RewardsInRow);

    /// <summary>Leaves room for rewards that come later, so that nothing moves when they do.</summary>
    protected void ReserveRewards(int count)
    {
        var rows = (count + RewardsInRow - 1) / RewardsInRow;
        RewardsElementGroup.Get<LayoutElement>()!.MinHeight = rows * (RewardHeight + RewardSpacing) - RewardSpacing;
        RewardsElementGroup.SceneObject.SetActive(count > 0);
    }

    protected static void ArrangePortraits(RectTransform portraits) => Arrange(portraits, InRow);

    /// <summary>Where nobody shows experience, no room is left for it.</summary>
    private void FitPortraits()
    {
        foreach (var group in _unitPortraits.GroupBy(portrait => portrait.Transform.Parent!))
            group.Key.Get<GridLayout>()!.CellSize = new(PortraitWidth, group.Any(portrait => portrait.ShowsXp) ? PortraitHeight : PortraitHeight - BattleEndUnitPortrait.XpHeight);
    }

    /// <summary>Rows of about the same length.</summary>
    protected static void Arrange(RectTransform grid, int inRow)
    {
        var count = grid.Count(child => child.SceneObject.ActiveSelf && child.Get<PoolableWidget>() != null);
        var rows = Math.Max(1, (count + inRow - 1) / inRow);
        grid.Get<GridLayout>()!.Columns = Math.Max(1, (count + rows - 1) / rows);
        grid.SceneObject.SetActive(count > 0);
    }

    protected VerticalLayout BuildRewards()
    {
        var section = BuildSection("Rewards", "UI/BattleEndScreen_Rewards");
        RewardsGroup = section.SceneObject;
        NoLootReceivedText = Note("UI/BattleEndScreen_NoLoot", section);
        var grid = Shape.New<GridLayout>("Loot", "", section);
        (grid.CellSize, grid.Spacing, grid.Columns, grid.ChildAlignment) = (new(RewardWidth, RewardHeight), new(16, RewardSpacing), RewardsInRow, Align.UpperCenter);
        RewardsElementGroup = grid.RectTransform;
        grid.SceneObject.Add<LayoutElement>();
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

    /// <summary>How much of the rewards a quick victory gave.</summary>
    protected void BuildLightningVictoryReward(Component section, Action<SceneObject> onTap)
    {
        var row = Shape.New<Image>("LightningVictory", "row", section).Size(Inner, 76);
        row.RaycastTarget = true;
        row.SceneObject.Add<Button>().Clicked.Add(() => onTap(row.SceneObject));
        Sign("energy", "gold", row, Align.MiddleLeft, 18, 0, 52);
        LabelExtensions.Term("Title", "body", row, Align.MiddleLeft, 86, 0, 500, 50, Align.MiddleLeft).Show("UI/BattleEndScreen_LightningVictory");
        LightningVictoryRewardAmountText = Text("", "heading", row, Align.MiddleRight, -24, 0, 300, 56, Align.MiddleRight);
        LightningVictoryRewardAmountText.Color = Theme.Color("gold");
        LightningVictoryRewardContainer = row.SceneObject;
    }

    protected void PoseLightningVictory(float time) => LightningVictoryRewardContainer.Transform.LocalScale = Reveal.Pop(time / 0.35f, 1.25f);

    // Buttons
    /// <summary>Gold is for what the player will most likely do next.</summary>
    protected static void SetPrimary(Button button, bool isPrimary)
    {
        button.Style(isPrimary ? "button.primary" : "button");
        button.GetInChildren<Localize>(inactive: true)[0].Label.Color = Theme.Color(isPrimary ? "goldText" : "text");
    }

    /// <param name="sign">Stands before the words.</param>
    protected Button BuildButton(string name, string style, string term, Action onTap, out Localize label, string sign = null)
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

    /// <summary>What a tap on the button costs, on its corner.</summary>
    protected static TextLabel Cost(Button button, string sign, string color)
    {
        var cost = Panel("row", button, Align.UpperRight, -16, 24, 132, 50);
        Sign(sign, color, cost, Align.MiddleLeft, 14, 0, 36);
        return Text("", "number", cost, Align.MiddleLeft, 56, 0, 70, 40);
    }

    /// <summary>A small round button on the upper right corner of a section or of the screen.</summary>
    protected static Button BuildInfoButton(EngineObject parent, Action<SceneObject> onTap, string sign = "info")
    {
        var button = Shape.New<Button>("Info", "button.plain", parent).Place(Align.UpperRight, -10, -8);
        button.RectTransform.SizeDelta = new(88, 88);
        Sign(sign, "muted+30", button, Align.MiddleCenter, 0, 2, 50);
        button.Clicked.Add(() => onTap(button.SceneObject));
        return button;
    }

    // Steps
    protected T AddState<T>(float seconds, Action<float> pose = null, params ReadOnlySpan<(float At, string Method)> calls) where T : TimelineControlledScreenBaseState
    {
        var state = SceneObject.Add<T>();
        state.Timeline = Reveal.Timeline(SceneObject, seconds, pose, calls);
        return state;
    }

    /// <summary>The headline comes down, and the buttons are not there yet.</summary>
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
        (label.Label.Color, label.Label.OutlineColor, label.Label.OutlineWidth) = (Theme.Color(color), Theme.Color("ink"), 5);
        (label.Label.MinSize, label.Label.MaxSize) = (46, 124);
    }
}
