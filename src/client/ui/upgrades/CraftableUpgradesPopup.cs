using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<CraftableUpgradesPopup> craftableUpgrades => field ??= Create<CraftableUpgradesPopup>();
}

/// <summary>An upgrade that is made of others, or one of these.</summary>
/// <param name="NeededAmount">How many are to be made for what lies before it. None for the upgrade of a hero.</param>
/// <param name="UpgradeIndex">The hero's place for it.</param>
/// <param name="IsUpgradeNeededToUpgradeAnAbility">Nobody wears it.</param>
public sealed record CraftableUpgradePanelData(
    IUpgradeModel UpgradeModel, int? NeededAmount = null, int? UpgradeIndex = null, Level XPLevelRequirement = default, bool IsUpgradeNeededToUpgradeAnAbility = false);

/// <summary>
/// What an upgrade is made of, and whether the player has it. A part that is made itself opens in turn; of what can only be won, the nearest places are
/// told at once.
/// </summary>
public sealed class CraftableUpgradesPopup : PanelPopup
{
    /// <summary>What the owner does for it.</summary>
    /// <param name="OnApply">None where there is no hero.</param>
    public sealed record Actions(Action<IUnitModel> OnSelectUnit, Action? OnApply, Action<IUpgradeModel> OnCraft, Action OnClose);

    private const float TreeHeight = 300, TileSize = 148, Bar = 8, Widest = 240, AboveTree = 34;

    private readonly Stack<CraftableUpgradePanelData> _panels = [];
    private IUnitModel? _unit;
    private Actions _actions = null!;
    private OperationRequirements _operationRequirements;

    /// <summary>Among the parts that can only be won; the first one that is missing, until the player chooses another.</summary>
    private UpgradeIngredient? _sought;

    private TextLabel _name = null!, _reason = null!;
    private UpgradeHead _head = null!;
    private RectTransform _tree = null!;
    private UpgradeSources _sources = null!;
    private Button _back = null!;
    private CostButton _button = null!, _buttonOff = null!;

    private CraftableUpgradePanelData Shown => _panels.Peek();
    private bool IsApply => Shown.UpgradeIndex != null;
    private UserProgression Player => Menus.Player;

    /// <summary>For a place of a hero.</summary>
    public void Show(IUnitModel unit, IUpgradeModel upgrade, int upgradeIndex, Actions actions) =>
        Start(unit, actions, new CraftableUpgradePanelData(upgrade, UpgradeIndex: upgradeIndex, XPLevelRequirement: unit.GetUpgradeLevelRequirement(upgradeIndex)));

    /// <summary>For an ability that takes it.</summary>
    public void ShowCraftingOnly(IUpgradeModel upgrade, Actions actions, int? neededAmount) =>
        Start(null, actions, new CraftableUpgradePanelData(upgrade, neededAmount ?? 1, IsUpgradeNeededToUpgradeAnAbility: true));

    /// <summary>Back to the part that the player went looking for.</summary>
    public void ShowIngredientFind(IUnitModel unit, CraftableUpgradeIngredientPath path, int upgradeIndex, Actions actions)
    {
        List<CraftableUpgradePanelData> panels =
            path.UpgradeToCraft is { } upgrade ? [new(upgrade, UpgradeIndex: upgradeIndex, XPLevelRequirement: unit.GetUpgradeLevelRequirement(upgradeIndex))] : [];
        foreach (var step in Enumerable.Reverse(path.UpgradeIngredientPath)) panels.Add(new(Player.UpgradeProgression.GetUpgrade(step.Id), step.Amount));
        Start(unit, actions, [.. panels]);
        _sought = path.TargetUpgradeIngredient;
        Fill();
    }

    public void ShowNext(UpgradeIngredient ingredient)
    {
        _panels.Push(new(Player.UpgradeProgression.GetUpgrade(ingredient.Id), ingredient.Amount));
        _sought = null;
        Fill();
        _tree.Enter();
    }

    /// <param name="goToParentIfParentIsRefreshable">When enough has been made of the part that is shown.</param>
    public void Refresh(bool goToParentIfParentIsRefreshable)
    {
        if (IsHidden()) return;
        if (goToParentIfParentIsRefreshable && _panels.Count > 1 && Shown.NeededAmount is { } needed && Shown.UpgradeModel.GetAmount() >= needed) HandleOnBackButtonTapped();
        else Fill();
    }

    public void HandleOnBackButtonTapped()
    {
        _panels.Pop();
        _sought = null;
        Fill();
        _tree.Enter();
    }

    public override void HandleOnBackButtonPressed()
    {
        if (_panels.Count > 1) HandleOnBackButtonTapped();
        else base.HandleOnBackButtonPressed();
    }

    public override void HandleOnCloseTapped() => _actions.OnClose();

    public void OnApplyTapped()
    {
        if (_operationRequirements is OperationRequirements.Ready or OperationRequirements.MissingResources)
        {
            if (IsApply) _actions.OnApply?.Invoke();
            else _actions.OnCraft(Shown.UpgradeModel);
        }
        else if (ReasonOf(_operationRequirements) is { } term) FlyoutManager.ShowGenericMessage(text => text.Show(term, ("LEVEL", Shown.XPLevelRequirement)), _buttonOff.SceneObject);
    }

    protected override void Build()
    {
        _back = At(Act("", "button.icon", Body, HandleOnBackButtonTapped, "left"), Align.UpperLeft, 24, -24, 88, 88);
        _name = Text("", "title.center", Body);
        var columns = UpgradeSources.Columns(Body);
        var whole = Stack(columns, 24);
        _head = UpgradeHead.Create(whole);
        _tree = Shape.New<RectTransform>("Parts", "", whole).Size(0, TreeHeight);
        _reason = Text("", "body.center", whole);
        _sources = UpgradeSources.Create(columns, this, Menus);
        _button = CostButton.Create("UI/CraftableUpgrades_Button_Apply", "button.primary", Body, OnApplyTapped);
        _button.Breathe(0.012f);
        _buttonOff = CostButton.Create("UI/CraftableUpgrades_Button_Craft", "button.off", Body, OnApplyTapped);
    }

    /// <param name="panels">The last one is shown, the others lie before it.</param>
    private void Start(IUnitModel? unit, Actions actions, params ReadOnlySpan<CraftableUpgradePanelData> panels)
    {
        (_unit, _actions, _sought) = (unit, actions, null);
        _panels.Clear();
        foreach (var panel in panels) _panels.Push(panel);
        Fill();
        AnimateShow();
    }

    protected override void OnRectChanged()
    {
        if (Body != null && !IsHidden()) UpgradeSources.Fit(Body, _sources.SceneObject.ActiveSelf);
    }

    private void Fill()
    {
        ReturnAllTrackedInstancesToPool();
        var (upgrade, ingredients) = (Shown.UpgradeModel, Shown.UpgradeModel.GetCraftableIngredients() ?? []);
        _back.SceneObject.SetActive(_panels.Count > 1);
        _name.Say(KalnLocalization.Upgrades.UpgradeNameTerm(upgrade.Id));
        _head.Show(upgrade, IsApply ? _unit : null, Shown.UpgradeIndex ?? 0, !IsApply);
        _operationRequirements = IsApply ? _unit!.CanUpgradeBeApplied(Shown.UpgradeIndex!.Value) : Player.UpgradeProgression.CanUpgradeBeCrafted(upgrade.Id);
        ShowIngredients(ingredients);

        var term = ReasonOf(_operationRequirements) ?? (Shown.IsUpgradeNeededToUpgradeAnAbility ? "UI/MoW_CraftingPopup_Disclaimer" : Shown.NeededAmount != null ? "UI/CraftableUpgrades_Needed_Amount" : "");
        _reason.SceneObject.SetActive(term != "");
        _reason.Say(term, ("LEVEL", Shown.XPLevelRequirement), ("AMOUNT", Shown.NeededAmount ?? 0)).In(ReasonOf(_operationRequirements) != null ? "enemy+35" : "text");
        ShowSources(ingredients);

        var (isUsable, gold) = (_operationRequirements is OperationRequirements.Ready or OperationRequirements.MissingResources, upgrade.GetGoldNeeded());
        var button = isUsable ? _button : _buttonOff;
        _button.SceneObject.SetActive(isUsable);
        _buttonOff.SceneObject.SetActive(!isUsable);
        button.Words.Say(IsApply ? "UI/CraftableUpgrades_Button_Apply" : "UI/CraftableUpgrades_Button_Craft");
        button.Show(new Cost("coin", "gold", gold, Player.resourceProgression.HasResourceAmount(ResourceType.gold, gold)));
    }

    private void ShowIngredients(List<UpgradeIngredient> ingredients)
    {
        foreach (var old in _tree.Transform.Cast<Transform>().ToArray())
            if (old.Get<PoolableWidget>() == null) DestroyNow(old.SceneObject);
        WidgetList<UpgradeIngredientWidget> tiles = new(this, _tree, TileSize, TileSize);
        var step = MathF.Min(Widest, (Width - 80) / Math.Max(1, ingredients.Count));
        Line(0, AboveTree, Bar, AboveTree + 40, ingredients.TrueForAll(HasEnough));
        // What is there already shines, and lies above the rest.
        foreach (var (i, ingredient) in ingredients.Index().OrderBy(it => HasEnough(it.Item)))
        {
            var x = (i - (ingredients.Count - 1) * 0.5f) * step;
            if (x != 0) Line(x / 2, -36, MathF.Abs(x) + Bar, Bar, HasEnough(ingredient));
            Line(x, -36, Bar, 44, HasEnough(ingredient));
        }
        foreach (var (i, ingredient) in ingredients.Index())
        {
            var x = (i - (ingredients.Count - 1) * 0.5f) * step;
            var (tile, upgrade) = (tiles.Add(), Player.UpgradeProgression.GetUpgrade(ingredient.Id));
            At(tile, Align.UpperCenter, x, -80, TileSize, TileSize);
            tile.Init(_ => HandleOnIngredientTapped(ingredient, upgrade, tile)).Show(upgrade, ingredient.Amount);
            var name = Text(KalnLocalization.Upgrades.UpgradeNameTerm(ingredient.Id), "caption.center", _tree, Align.UpperCenter, x, -TileSize - 88, step - 8, 60, Align.UpperCenter);
            name.Wrap = true;
        }

        void Line(float x, float y, float width, float height, bool isLit)
        {
            var line = At(Shape.New<Image>("Line", "", _tree), Align.UpperCenter, x, y, width, height);
            (line.Sprite, line.Color, line.RaycastTarget, line.KeepAspect) = (Sprite.White, Theme.Color(isLit ? "gold" : "line+10"), false, false);
        }
    }

    private void HandleOnIngredientTapped(UpgradeIngredient ingredient, IUpgradeModel upgrade, UpgradeIngredientWidget tile)
    {
        if (upgrade.IsCraftable()) ShowNext(ingredient);
        else if (HasEnough(ingredient)) RewardWidget.ShowTooltip(tile.SceneObject, Reward.ForUpgrade(upgrade.Id, 1), LootSource.Chest, null, TooltipManager, Player);
        else
        {
            _sought = ingredient;
            Fill();
        }
    }

    private void ShowSources(List<UpgradeIngredient> ingredients)
    {
        var missing = ingredients.FindAll(it => !HasEnough(it) && !Player.UpgradeProgression.IsCraftable(it.Id));
        UpgradeSources.Fit(Body, missing.Count > 0);
        if (missing.Count == 0)
        {
            _sources.Hide();
            return;
        }
        var sought = missing.Find(it => it.Id == _sought?.Id) is { Id: not null } chosen ? chosen : missing[0];
        var upgrade = Player.UpgradeProgression.GetUpgrade(sought.Id);
        _sources.Show(_unit, upgrade, sought.Amount - upgrade.GetAmount(), PathTo(sought), ImmediatelyHide);
    }

    /// <summary>For the way back.</summary>
    private CraftableUpgradeIngredientPath PathTo(UpgradeIngredient ingredient) => new()
    {
        UpgradeToCraft = _panels.FirstOrDefault(it => it.UpgradeIndex != null)?.UpgradeModel,
        UpgradeIngredientPath = [.. _panels.Where(it => it.NeededAmount != null).Select(it => new UpgradeIngredient(it.UpgradeModel.Id, it.NeededAmount!.Value))],
        TargetUpgradeIngredient = ingredient,
    };

    private bool HasEnough(UpgradeIngredient ingredient) => Player.UpgradeProgression.GetAmount(ingredient.Id) >= ingredient.Amount;

    private static string? ReasonOf(OperationRequirements requirements) => requirements switch
    {
        OperationRequirements.MissingExtraRequirements => "UI/ApplyUnitUpgradePopup_XpLevelRequirementMissing",
        OperationRequirements.MissingDependencies or OperationRequirements.MissingObject => "UI/CraftableUpgradesPopup_Not_Enough_Ingredients",
        _ => null,
    };
}
