using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<DraftRewardsScreen> draftRewardsScreen => field ??= Create<DraftRewardsScreen>();
}

/// <summary>The player chooses one of several rewards. There is no way around the choice.</summary>
public sealed class DraftRewardsScreen : PanelPopup
{
    private WidgetList<DraftRewardScreenChoiceWidget> _choices = null!;
    private Image _rays = null!;
    private Action<int>? _onComplete;

    protected override string Title => "UI/DraftReward_Tooltip_Title";

    /// <param name="onComplete">Receives the place of the chosen one.</param>
    public void Show(List<Reward> rewards, Action<int> onComplete)
    {
        ReturnAllTrackedInstancesToPool();
        _onComplete = onComplete;
        // The best of them decides.
        _rays.Color = Theme.Color($"{rewards.Max(reward => reward.GetRarity(Menus.Player))?.ToString() ?? "muted"}/60".ToLowerInvariant());
        foreach (var (i, reward) in rewards.Index())
        {
            var choice = _choices.Add();
            choice.Show(reward, () => HandleOnRewardConfirmed(i));
            choice.Pop(0.1f + i * 0.12f);
        }
        AnimateShow();
    }

    public void HandleOnRewardConfirmed(int index)
    {
        // The second of two quick taps would choose unread, or once more.
        if (HasJustOpened || _onComplete is not { } complete) return;
        _onComplete = null;
        AnimateHide();
        complete(index);
    }

    protected override void Build()
    {
        ShouldCloseOnBackButtonTap = false;
        _rays = Parts.Light("muted/60", Body, Align.UpperCenter, 0, 180, 1100, 1000, "rays").Spin(5);
        _rays.SceneObject.Add<LayoutElement>().Ignore = true;
        var grid = Grid(Body, 270);
        grid.ChildAlignment = Align.UpperCenter;
        _choices = new(this, grid);
    }
}

/// <summary>A reward to choose, with how many the player has of it.</summary>
public sealed class DraftRewardScreenChoiceWidget : PoolableWidget
{
    private const float Size = 220;

    private WidgetList<RewardWidget> _reward = null!;
    private Image _light = null!;
    private TextLabel _name = null!, _rarity = null!, _owned = null!;
    private Action? _onConfirm;

    public void Show(Reward reward, Action onConfirm)
    {
        _onConfirm = onConfirm;
        WidgetPool.ReturnAllTrackedInstances(this);
        _reward.Add().Show(new PossibleReward { Reward = reward, Source = LootSource.DraftReward }, default);
        _name.Say(KalnLocalization.Ui.RewardTitle, reward, Player);
        var rarity = reward.GetRarity(Player);
        _light.SceneObject.SetActive(rarity != null);
        if (rarity is { } shine) _light.Color = Theme.Color($"{shine}/60".ToLowerInvariant());
        _rarity.Say(rarity is { } known && reward.Type is (RewardType.Upgrade or RewardType.Item) ? KalnLocalization.Ui.ColouredRarityNameTerm(known) : "");
        if (Player != null && reward.GetCurrentlyOwnedAmount(Player) is { } owned) _owned.Say(KalnLocalization.Ui.DraftRewardScreen_YouOwn, owned);
        else _owned.Say("");
    }

    protected override void Build()
    {
        var column = this.AsStack(8, "line");
        column.ChildAlignment = Align.UpperCenter;
        var place = Row(this);
        place.ChildAlignment = Align.MiddleCenter;
        _light = Parts.Light("gold/60", place, Align.MiddleCenter, 0, 0, Size * 1.8f, Size * 1.8f, "rays").Spin(8);
        _light.SceneObject.Add<LayoutElement>().Ignore = true;
        _reward = new(this, place, Size, Size);
        // Some names take two lines.
        _name = Text("", "heading.center", this).Size(Size + 30, 96);
        _name.Wrap = true;
        _rarity = Text("", "body.center", this);
        _owned = Text("", "caption.center", this);
        Act("UI/Drafting_Choose", "button.green", this, () => _onConfirm?.Invoke());
    }
}
