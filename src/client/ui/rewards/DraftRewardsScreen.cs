using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<DraftRewardsScreen> draftRewardsScreen => field ??= Create<DraftRewardsScreen>();
}

/// <summary>Lets the player choose one of several rewards. It can't be closed without a choice.</summary>
public sealed class DraftRewardsScreen : PanelPopup
{
    private const float SecondsToFirst = 0.1f, SecondsBetween = 0.12f;

    private WidgetList<DraftRewardScreenChoiceWidget> _choices = null!;
    private Image _rays = null!;
    private Action<int>? _onComplete;
    private Appearance _begun;
    private float _secondsToLast;

    protected override string Title => "UI/DraftReward_Tooltip_Title";

    /// <param name="onComplete">Called with the index of the chosen reward.</param>
    /// <param name="useTimelines">Whether the rewards appear one after the other.</param>
    public void Show(List<Reward> rewards, Action<int> onComplete, bool useTimelines = true)
    {
        ReturnAllTrackedInstancesToPool();
        _onComplete = onComplete;
        (_begun, _secondsToLast) = (Appearance.Now, useTimelines ? SecondsToFirst + Math.Max(0, rewards.Count - 1) * SecondsBetween : 0);
        // The light has the colour of the highest rarity, and appears with the last reward so that it gives nothing away.
        _rays.Color = Theme.Color($"{rewards.Max(reward => reward.GetRarity(Menus.Player))?.ToString() ?? "muted"}/60".ToLowerInvariant());
        if (useTimelines) _rays.Pop(_secondsToLast);
        foreach (var (i, reward) in rewards.Index())
        {
            var choice = _choices.Add();
            choice.Show(reward, i, reward.GetRarity(Menus.Player), reward.GetCurrentlyOwnedAmount(Menus.Player), HandleOnRewardConfirmed);
            if (useTimelines) choice.Animate(SecondsToFirst + i * SecondsBetween);
        }
        AnimateShow();
    }

    public void HandleOnRewardConfirmed(int index)
    {
        // The second of two quick taps must not choose anything, and all rewards have to be visible, as the best may come last.
        if (HasJustOpened || !_begun.HasLasted(_secondsToLast) || _onComplete is not { } complete) return;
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

/// <summary>A reward to choose from, with the amount that the player has of it.</summary>
public sealed class DraftRewardScreenChoiceWidget : PoolableWidget
{
    private const float Size = 220;

    private WidgetList<RewardWidget> _reward = null!;
    private Image _light = null!;
    private TextLabel _name = null!, _rarity = null!, _owned = null!;
    private Action<int>? _handleOnRewardConfirmed;
    private int _index;

    /// <param name="currentlyOwnedAmount">The amount that the player has; null for rewards that are not counted.</param>
    /// <param name="handleOnRewardConfirmed">Called with the index of the reward.</param>
    public void Show(Reward reward, int index, Rarity? rewardRarity, int? currentlyOwnedAmount, Action<int> handleOnRewardConfirmed)
    {
        (_index, _handleOnRewardConfirmed) = (index, handleOnRewardConfirmed);
        WidgetPool.ReturnAllTrackedInstances(this);
        _reward.Add().Show(new PossibleReward { Reward = reward, Source = LootSource.DraftReward }, default);
        ShowRewardTitle(reward);
        _light.SceneObject.SetActive(rewardRarity != null);
        if (rewardRarity is { } shine) _light.Color = Theme.Color($"{shine}/60".ToLowerInvariant());
        _rarity.Say(rewardRarity is { } known && reward.Type is (RewardType.Upgrade or RewardType.Item) ? KalnLocalization.Ui.ColouredRarityNameTerm(known) : "");
        if (currentlyOwnedAmount is { } owned) _owned.Say(KalnLocalization.Ui.DraftRewardScreen_YouOwn, owned);
        else _owned.Say("");
    }

    public void ShowRewardTitle(Reward reward) => _name.Say(KalnLocalization.Ui.RewardTitle, reward, Player);

    /// <param name="delay">The seconds until the reward appears.</param>
    public void Animate(float delay) => this.Pop(delay);

    public void HandleOnChooseButtonTapped() => _handleOnRewardConfirmed?.Invoke(_index);

    protected override void Build()
    {
        var column = this.AsStack(8, "line");
        column.ChildAlignment = Align.UpperCenter;
        var place = Row(this);
        place.ChildAlignment = Align.MiddleCenter;
        _light = Parts.Light("gold/60", place, Align.MiddleCenter, 0, 0, Size * 1.8f, Size * 1.8f, "rays").Spin(8);
        _light.SceneObject.Add<LayoutElement>().Ignore = true;
        _reward = new(this, place, Size, Size);
        // Long names take two lines.
        _name = Text("", "heading.center", this).Size(Size + 30, 96);
        _name.Wrap = true;
        _rarity = Text("", "body.center", this);
        _owned = Text("", "caption.center", this);
        Act("UI/Drafting_Choose", "button.green", this, HandleOnChooseButtonTapped);
    }
}
