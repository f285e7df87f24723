/*
 * Holds the popups that close the tutorial and that greet or send off a returning player, with the
 * menu properties that create them. Build lays out the fixed parts and creates the containers, so
 * it must have run before Show fills them with features or rewards. Show also stores the caller's
 * callbacks, and the buttons look these up at the moment of the tap, so one built popup can be
 * shown again with other data. Claiming, hiding and navigation are left to the callbacks, which
 * ViewCommandExecutor supplies.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Created on first access and then kept, so later reads give the same menu object.
    /// </summary>
    public IMenu<EndOfTutorialPopup> endOfTutorialPopup => field ??= Create<EndOfTutorialPopup>();
    public IMenu<WelcomeBackIntroPopup> welcomeBackIntroPopup => field ??= Create<WelcomeBackIntroPopup>();
    public IMenu<WelcomeBackOutroPopup> welcomeBackOutroPopup => field ??= Create<WelcomeBackOutroPopup>();
}

/// <summary>Appears when the player has learned the game, and shows three goals and the features that are open now.</summary>
public sealed class EndOfTutorialPopup : PanelPopup
{
    private ColumnLayout _opened = null!;
    private Action? _onContinue;

    protected override string Title => "UI/EndOfTutorial_Popup_Title";
    protected override bool HasCloseButton => false;
    public override HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.Yes;

    /// <summary>
    /// A null list of features leaves the grid empty. Rows of an earlier call are destroyed first,
    /// as they would otherwise stay above the new ones.
    /// </summary>
    public void Show(Action? onContinue, List<PowerLevelAdditionalInfo>? opened = null)
    {
        _onContinue = onContinue;
        foreach (var old in _opened.RectTransform) Destroy(old.SceneObject);
        foreach (var feature in opened ?? [])
        {
            var row = Row(_opened, 12, "pill.low");
            row.Padding = new(16, 16, 6, 6);
            Sign(feature.IconId, "gold", row, 40);
            Text(feature.LocalizationKey, "caption", row).Grow();
        }
        AnimateShow();
    }

    // The popup can only be left by its button.
    public override void HandleOnCloseTapped() { }
    public override void HandleOnBackButtonPressed() { }

    /// <summary>
    /// Once the callback is dropped, the button does nothing until the next Show sets another.
    /// </summary>
    protected override void UnloadInternal()
    {
        base.UnloadInternal();
        _onContinue = null;
    }

    protected override void Build()
    {
        var goals = Row(Body, 20);
        goals.ExpandWidth = true;
        Goal("sword", "gold", "WinBattles");
        Goal("people", "violet", "GrowCollection");
        Goal("trophy", "cyan", "DominateGalaxy");
        _opened = Grid(Body, 380, 10);
        Act("UI/BattleEndScreen_Continue", "button.primary", Body, () => _onContinue?.Invoke()).Main().Breathe();

        // The name completes the text key: "WinBattles" gives
        // "UI/EndOfTutorial_Popup_Tooltip_WinBattles". The light is 280 high behind a picture of
        // 140, so it reaches 70 beyond it at the top and at the bottom.
        void Goal(string sign, string color, string name)
        {
            var goal = Stack(goals, 14, "line").Grow();
            (goal.Padding, goal.ChildAlignment, goal.ExpandWidth) = (new(16, 16, 28, 28), Align.UpperCenter, true);
            var picture = Shape.New<RectTransform>("Sign", "", goal).Size(0, 140);
            Light($"{color}/60", picture, Align.MiddleCenter, 0, 0, 280, 280);
            Sign(sign, color, picture, Align.MiddleCenter, 0, 0, 120);
            Text($"UI/EndOfTutorial_Popup_Tooltip_{name}", "body.center", goal);
        }
    }
}

/// <summary>The base of popups that greet a player after a long absence.</summary>
public abstract class AWelcomeBackPopup : PanelPopup
{
    private WidgetList<WelcomeBackRewardWidget> _list = null!;

    /// <summary>The widgets of the rewards, in their order on the popup.</summary>
    public List<RewardWidget> RewardWidgets { get; } = [];
    protected override bool HasCloseButton => false;
    public override HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.Yes;
    public override void HandleOnCloseTapped() { }

    /// <summary>
    /// Builds one row per entry of the summed rewards. ViewCommandExecutor sums the same list again
    /// and uses the position of a reward there as index into RewardWidgets, so order and count must
    /// match that sum. The old rows go back to the pool and the list is cleared first, or a second
    /// Show would shift these indexes.
    /// </summary>
    private protected void Show(List<Reward> rewards)
    {
        ReturnAllTrackedInstancesToPool();
        RewardWidgets.Clear();
        foreach (var reward in rewards.Sum()) RewardWidgets.Add(_list.Add().Show(reward));
        AnimateShow();
    }

    /// <summary>
    /// Subclasses must call this from Build, because it creates the list that Show fills.
    /// </summary>
    private protected void BuildRewards(string text)
    {
        Text(text, "body.center", Body);
        _list = new(this, Stack(Body, 12));
    }
}

/// <summary>Shows a reward with its name and its amount.</summary>
public sealed class WelcomeBackRewardWidget : PoolableWidget
{
    private const float TileWidth = 132, TileHeight = 140;

    private WidgetList<RewardWidget> _tile = null!;
    private Localize _name = null!;
    private TextLabel _amount = null!;
    private RewardWidget? _shown;

    /// <returns>The widget from which the reward flies.</returns>
    public RewardWidget Show(Reward reward)
    {
        WidgetPool.ReturnAllTrackedInstances(this);
        _shown = _tile.Add();
        _shown.Show(reward, new() { AmountVisibility = RewardWidget.Options.AmountVisibilityOptions.NeverShowAmount });
        KalnLocalization.Ui.RewardTitle(_name, reward, Player);
        _amount.Text = Numbers.Write(reward.Amount);
        return _shown;
    }

    protected override void Build()
    {
        this.AsRow(22, "line");
        _tile = new(this, Row(this, 0), TileWidth, TileHeight);
        var name = Text("", "body", this).Grow();
        name.Wrap = true;
        _name = name.SceneObject.Add<Localize>();
        _amount = Text("", "title", this).In("gold");
        // Taps anywhere on the row are passed to the tile shown at that time.
        this.Tap(() => _shown?.HandleOnTapped(_shown.SceneObject));
    }
}

public sealed class WelcomeBackIntroPopup : AWelcomeBackPopup
{
    public sealed record ViewData(List<Reward> Rewards, Action? OnClaim);

    private ViewData? _data;

    protected override string Title => "UI/WelcomeBack_Title";

    /// <summary>
    /// The data is stored before the base overload makes the popup appear, so its button has a
    /// callback from the start.
    /// </summary>
    public void Show(ViewData data)
    {
        _data = data;
        Show(data.Rewards);
    }

    protected override void Build()
    {
        BuildRewards("UI/WelcomeBack_Intro");
        Act("UI/QuestScreen_Claim", "button.primary", Body, () => _data?.OnClaim?.Invoke()).Main().Breathe();
    }

    protected override void UnloadInternal() => _data = null;
}

public sealed class WelcomeBackOutroPopup : AWelcomeBackPopup
{
    /// <summary>
    /// OnContinue and OnDoduvAdo both claim the rewards in ViewCommandExecutor, while OnDiscord
    /// gets only the opening of Discord, without a claim.
    /// </summary>
    public sealed record ViewData(List<Reward> Rewards, Action? OnContinue, Action? OnDiscord, Action? OnDoduvAdo);

    private ViewData? _data;

    protected override string Title => "UI/WelcomeBack_DoneTitle";

    public void Show(ViewData data)
    {
        _data = data;
        Show(data.Rewards);
    }

    protected override void Build()
    {
        BuildRewards("UI/WelcomeBack_Outro");
        var others = Row(Body, 16);
        // Both optional buttons are decided while building, not at each Show: without a Discord
        // address or without the DoduvAdo screen, the button isn't created.
        if (new ActiveBuildSettings().GetUrl(UrlTarget.Discord) != null) Act("UI/WelcomeBack_Community", "button", others, () => _data?.OnDiscord?.Invoke(), "chat").Grow();
        if (Menus.navigation.Has(ScreenType.DoduvAdo)) Act("UI/Home_News", "button", others, () => _data?.OnDoduvAdo?.Invoke(), "news").Grow();
        Act("UI/QuestScreen_Claim", "button.primary", Body, () => _data?.OnContinue?.Invoke()).Main().Breathe();
    }

    /// <summary>
    /// Letting go of the data also releases the callbacks and what they capture; a tap after that
    /// does nothing.
    /// </summary>
    protected override void UnloadInternal() => _data = null;
}
