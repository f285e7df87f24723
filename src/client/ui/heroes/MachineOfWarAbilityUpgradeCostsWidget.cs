/*
 * Shows one ability of a machine of war with its level, the ingredients of the next level and a
 * button that buys it. Create builds the fixed parts, Init hands over the player and the services,
 * and Show then fills everything for one ability and can be repeated. Ingredient widgets are
 * borrowed from the owner's pool and remembered, so that the next Show returns them, unless the
 * page did so itself and called Forget. Taps are passed on to the view command executor, which
 * carries out the upgrade or opens a popup.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>An ability of a machine of war with the costs of its next level.</summary>
public sealed class MachineOfWarAbilityUpgradeCostsWidget : Behaviour
{
    private const float IngredientSize = 132;
    private const float SecondsToRise = 1.1f;
    /// <summary>
    /// The progress bar counts in whole steps, so the share from 0 to 1 is multiplied by this.
    /// </summary>
    private const int Whole = 100;

    private IWidgetOwner _owner = null!;
    private UserProgression _player = null!;
    private IViewCommandExecutor _viewCommandExecutor = null!;
    private IFlyoutManager _flyoutManager = null!;
    private Action _requestRefreshCallback = null!;
    private Image _ground = null!, _sign = null!;
    private TextLabel _name = null!, _levelText = null!, _levelDiff = null!, _maxLevel = null!;
    private Localize _title = null!;
    private SceneObject _costs = null!;
    private CostButton _costButton = null!;
    private ImprovementWidget _improvement = null!;
    private RectProgressBar _progress = null!;
    private WidgetList<ResourceIngredientWidget> _resources = null!;
    private WidgetList<UpgradeIngredientWidget> _upgrades = null!;
    /// <summary>
    /// Holds both kinds of ingredient widget while they are on loan from the pool. Each must leave
    /// this list when it goes back, or Clear would return it a second time.
    /// </summary>
    private readonly List<PoolableWidget> _shown = [];
    private IUnitModel _unit = null!;
    private bool _isPrimaryAbility;

    /// <summary>When the level was shown. A quick second tap is ignored, as the player has not read the next price yet.</summary>
    private Appearance _level;

    /// <summary>The share of the ingredients that the player has.</summary>
    public float CurrentProgress { get; private set; }

    public static MachineOfWarAbilityUpgradeCostsWidget Create(IWidgetOwner owner, EngineObject parent)
    {
        var stack = Stack(parent, 12, "line");
        stack.Padding = new(22, 22, 18, 18);
        var it = stack.SceneObject.Add<MachineOfWarAbilityUpgradeCostsWidget>();
        (it._owner, it._ground) = (owner, stack.Get<Image>()!);
        var head = Row(stack, 20);
        it._sign = Sign("help", "white", head, 112);
        var words = Stack(head, 0).Grow();
        it._name = Text("", "title", words);
        it._title = Text("", "body", words).In("gold+30").SceneObject.Add<Localize>();
        it._levelText = Text("", "heading", head).In("gold");
        // It is a child of the level text, so it moves with it, and stays empty until an upgrade
        // writes "+1".
        it._levelDiff = Text("", "heading", it._levelText, Align.MiddleCenter, 0, 0, 120, 60, Align.MiddleCenter).Rim().In("green+15");
        it._maxLevel = Text("UI/HeroDetailsScreen_MachineMaxLevel", "body", stack);
        it._progress = Progress(Row(stack), "bar.fill.gold", 16);
        var costs = Row(stack, 18);
        it._costs = costs.SceneObject;
        // Both lists share this row, so resources and upgrades stand side by side.
        var ingredients = Row(costs, 18);
        (it._resources, it._upgrades) = (new(owner, ingredients, IngredientSize, IngredientSize), new(owner, ingredients, IngredientSize, IngredientSize));
        // The button exists before Show has set a unit, hence the null check. A reason is given
        // just for missing resources or dependencies; in other states the function returns null.
        it._costButton = CostButton.Create("UI/HeroDetailsScreen_UpgradeAbility", "button.primary", costs, it.HandleOnUpgradeButtonTapped, height: IngredientSize).Grow()
            .TellWhyNot(() => it._unit?.CanAbilityBeUpgraded(it._isPrimaryAbility) is OperationRequirements.MissingResources or OperationRequirements.MissingDependencies
                ? TermOf(KalnLocalization.Ui.HeroDetailScreen_MachinesOfWar_NotEnoughResources_Flyout) : null);
        it._improvement = ImprovementWidget.SetUp(it._costButton, null, showNumber: false);
        return it;
    }

    public MachineOfWarAbilityUpgradeCostsWidget Init(UserProgression player, IViewCommandExecutor viewCommandExecutor, IFlyoutManager? flyoutManager, Action requestRefreshCallback)
    {
        (_player, _viewCommandExecutor, _flyoutManager, _requestRefreshCallback) = (player, viewCommandExecutor, flyoutManager!, requestRefreshCallback);
        return this;
    }

    /// <summary>
    /// At the maximum this stops after the heading, with the costs hidden and CurrentProgress at 0.
    /// </summary>
    public void Show(IUnitModel unit, bool isPrimaryAbility)
    {
        (_unit, _isPrimaryAbility) = (unit, isPrimaryAbility);
        // The old ingredients go back before new ones are borrowed, otherwise those of two
        // abilities would be mixed in the list.
        Clear();
        var ability = isPrimaryAbility ? unit.GetPrimaryAbility() : unit.GetSecondaryAbility();
        _sign.Sprite = KalnVisuals.AbilitySprite(ability.Id!, ability.IsActive);
        _name.Say(KalnLocalization.Abilities.GetNameTerm(ability.Id!));
        // The same widget serves both abilities, so the tutorial target is set on each Show and
        // not in Create.
        _costButton.TaughtAs(isPrimaryAbility ? TutorialType.PrimaryCostButton : TutorialType.UpgradeAbilityButton);
        _title.Show("UI/HeroDetailsScreen_MachineOfWarAbilityUpgrade_" + (isPrimaryAbility ? "PrimaryAbilityTitle" : "SecondaryAbilityTitle"));
        _levelText.Say(KalnLocalization.Abilities.Level, ability.Level);
        foreach (var part in (Graphic[])[_sign, _levelText]) part.Explain((title, text) => KalnLocalization.Tooltips.AbilityFirstLevel(title, text, ability.Id!, unit.GetAbilityConfig(ability.Id!), unit.Id));
        var requirements = unit.CanAbilityBeUpgraded(isPrimaryAbility);
        // Two cases count as the maximum: no next level exists, or one exists but extra
        // requirements are missing. The text below tells them apart by HasNextLevel alone.
        var (isMax, isReady) = (requirements == OperationRequirements.MissingExtraRequirements || !ability.HasNextLevel, requirements == OperationRequirements.Ready);
        _maxLevel.Say(ability.HasNextLevel ? "UI/HeroDetailsScreen_MachineMaxLevel" : "UI/HeroDetailsScreen_UnitXpProgressBarMax");
        _maxLevel.SceneObject.SetActive(isMax);
        _costs.SetActive(!isMax);
        _progress.SceneObject.SetActive(!isMax);
        _ground.Style(isReady ? "line.gold" : "line");
        // Reset before the early return, so that an ability at its maximum does not keep the share
        // of the one shown before.
        CurrentProgress = 0;
        if (isMax) return;

        var (resources, upgrades) = unit.AbilityUpgradeCosts(isPrimaryAbility);
        // Gold becomes the price on the button instead of an ingredient; without a gold cost the
        // button shows no price.
        ResourceAmount? gold = null;
        foreach (var cost in resources)
        {
            if (cost.GetResourceType() == ResourceType.gold) gold = cost;
            else Keep(_resources.Add()).Show(cost, HandleOnResourceTapped);
        }
        foreach (var id in upgrades) Keep(_upgrades.Add()).Init(HandleOnUpgradeTapped).Show(_player.UpgradeProgression.GetUpgrade(id), 1);
        if (gold is { } price) _costButton.Show(Cost.Of(ResourceType.gold, price.Amount, () => _player.resourceProgression.GetResourceAmount(ResourceType.gold) >= price.Amount));
        else _costButton.Show();
        _costButton.ShowReady(isReady);
        // The function reads the fields, not the arguments of this call, so it follows the ability
        // shown last.
        _improvement.OnUpdateGreenDot = () => _player.ImprovementCalculator.GetForUnitAbility(_unit.Id, _isPrimaryAbility);
        _improvement.Hide();
        _improvement.UpdateState();
        CurrentProgress = CalculateProgressPercentage(resources, upgrades);
        _progress.Init(Whole, hideText: true);
        // The cast drops the fraction: a share of 2/3 shows as 66, not 67.
        _progress.ImmediatelySetValue((int)(CurrentProgress * Whole));

        // Records the widget for Clear and returns it in its own type, so that Show or Init can be
        // chained to it.
        T Keep<T>(T widget) where T : PoolableWidget
        {
            _shown.Add(widget);
            return widget;
        }
    }

    /// <summary>Forgets the widgets, which the page has returned to the pool already.</summary>
    internal void Forget() => _shown.Clear();

    /// <summary>The share of the ingredients that the player has. Gold is left out, as there is always some.</summary>
    private float CalculateProgressPercentage(List<ResourceAmount> resources, List<string> upgrades)
    {
        var sought = resources.FindAll(cost => cost.GetResourceType() != ResourceType.gold);
        // Each ingredient counts for at most 1, so a surplus of one cannot make up for a lack of
        // another. With 5 of 10 and 30 of 20 resources, and one of two upgrades owned, the sum is
        // 0.5 + 1 + 1 = 2.5, and the result 2.5 / 4 = 0.625.
        var owned = sought.Sum(cost => Math.Clamp((float)_player.resourceProgression.GetResourceAmount(cost.Category, cost.Id!) / cost.Amount, 0, 1))
            + upgrades.Count(_player.UpgradeProgression.HasUpgrade);
        // The lower limit of 1 avoids dividing by zero when gold is the whole cost; the share is
        // then 0.
        return owned / Math.Max(1, sought.Count + upgrades.Count);
    }

    private void Clear()
    {
        foreach (var widget in _shown) _owner.WidgetPool!.ReturnTrackedInstance(widget);
        _shown.Clear();
    }

    /// <summary>
    /// The requirements are asked for again at the tap, as they may have changed since Show.
    /// Results without a case here do nothing.
    /// </summary>
    private void HandleOnUpgradeButtonTapped()
    {
        if (!_level.IsMeant) return;
        switch (_unit.CanAbilityBeUpgraded(_isPrimaryAbility))
        {
            case OperationRequirements.Ready:
                // The command comes before the effects, since it may lead to a refresh that fills
                // this widget again.
                _viewCommandExecutor.UpgradeUnitAbility(_unit.Id, _isPrimaryAbility);
                // Set after an upgrade only, so a refused tap does not start a new pause.
                _level = Appearance.Now;
                PlayUpgradeEffect();
                AbilityLevelFlyout();
                break;
            case OperationRequirements.MissingResources or OperationRequirements.MissingDependencies:
                _flyoutManager.ShowGenericMessage(KalnLocalization.Ui.HeroDetailScreen_MachinesOfWar_NotEnoughResources_Flyout, _costButton.SceneObject);
                break;
        }
    }

    private void PlayUpgradeEffect()
    {
        UiEffectsSheen.Over(_ground, 0);
        _sign.Pop(0, 1.4f);
        _levelText.Pop(0, 1.8f);
    }

    private void AbilityLevelFlyout()
    {
        _levelDiff.Text = "+1";
        // The last flight left the label at height 100, so it is put back to 40 before it rises
        // again.
        _levelDiff.RectTransform.AnchoredPosition = new(0, 40);
        Tween.To(_levelDiff, () => _levelDiff.RectTransform.AnchoredPosition, at => _levelDiff.RectTransform.AnchoredPosition = at, new Vector2(0, 100), SecondsToRise, Ease.CubicOut)
            .OnDone(() => _levelDiff.Text = "");
    }

    /// <summary>
    /// The refresh waits until the popup closes, because the player's amounts may have changed by
    /// then.
    /// </summary>
    private void HandleOnResourceTapped(ResourceAmount resource) =>
        _viewCommandExecutor.ShowWhereToFindResourcePopup(_unit, resource.Category, resource.Id!, onClose: _requestRefreshCallback);

    /// <summary>
    /// The crafting popup gets no refresh callback; ViewCommandExecutor.CraftUnitUpgrade refreshes
    /// the menus itself.
    /// </summary>
    private void HandleOnUpgradeTapped(UpgradeIngredientWidget widget)
    {
        var upgrade = widget.GetCurrentUpgrade();
        if (upgrade.IsCraftable()) _viewCommandExecutor.ShowCraftableUnitUpgradePopup(upgrade, 1);
        else _viewCommandExecutor.ShowWhereToFindUpgradePopup(upgrade, _requestRefreshCallback);
    }
}
