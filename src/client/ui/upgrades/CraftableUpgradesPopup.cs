using Engine;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<CraftableUpgradesPopup> craftableUpgrades => field ??= Create<CraftableUpgradesPopup>();
}

/// <summary>An upgrade that is made of others, or one of its parts.</summary>
/// <param name="NeededAmount">The amount that the upgrade above needs of this part; null for the upgrade of a hero.</param>
/// <param name="UpgradeIndex">The index of the hero's slot for the upgrade.</param>
/// <param name="IsUpgradeNeededToUpgradeAnAbility">Whether an ability needs the upgrade, so that no hero wears it.</param>
public sealed record CraftableUpgradePanelData(
    IUpgradeModel UpgradeModel, int? NeededAmount = null, int? UpgradeIndex = null, Level XPLevelRequirement = default, bool IsUpgradeNeededToUpgradeAnAbility = false);

/// <summary>
/// Shows the parts of an upgrade, and which of them the player has. A tap on a part that is made of others opens that in turn; for parts that can only be won, the nearest places are listed.
/// </summary>
public sealed class CraftableUpgradesPopup : PanelPopup
{
    /// <summary>The actions that the owner of the popup carries out.</summary>
    /// <param name="OnApply">Applies the upgrade to the hero; null without a hero.</param>
    /// <param name="OnFind">Shows a missing part. The flag tells whether the player comes back from looking for it.</param>
    public sealed record Actions(
        Action<IUnitModel> OnSelectUnit, Action? OnApply, Action<IUpgradeModel> OnCraft, Action OnClose, Action<CraftableUpgradeIngredientPath, bool> OnFind);

    private readonly Stack<CraftableUpgradePanelData> _panels = [];
    private IUnitModel? _unit;
    private Actions _actions = null!;
    private OperationRequirements _operationRequirements;
    private bool _isWide;

    /// <summary>The plan for making the missing parts that are made of others.</summary>
    private CraftingPlan? _plan;

    private TextLabel _headline = null!, _name = null!, _reason = null!;
    private UpgradeHead _head = null!;
    private PartsTree _tree = null!;
    private UpgradeSources _sources = null!;
    private SceneObject _ways = null!;
    private AskGuildRow _guild = null!;
    private UpgradeUsers _users = null!;
    private Button _back = null!, _cheat = null!;
    private CostButton _button = null!, _buttonOff = null!;

    private CraftableUpgradePanelData Shown => _panels.Peek();
    private bool IsApply => Shown.UpgradeIndex != null;
    private UserProgression Player => Menus.Player;

    /// <summary>Shows the upgrade for a slot of a hero.</summary>
    public void Show(IUnitModel unit, IUpgradeModel upgrade, int upgradeIndex, Actions actions) =>
        Start(unit, actions, [new(upgrade, UpgradeIndex: upgradeIndex, XPLevelRequirement: unit.GetUpgradeLevelRequirement(upgradeIndex))]);

    /// <summary>Shows an upgrade that an ability needs.</summary>
    public void ShowCraftingOnly(IUpgradeModel upgrade, Actions actions, int? neededAmount) =>
        Start(null, actions, [new(upgrade, neededAmount ?? 1, IsUpgradeNeededToUpgradeAnAbility: true)]);

    /// <summary>Opens the popup again at the part that the player went looking for.</summary>
    public void ShowIngredientFind(IUnitModel unit, CraftableUpgradeIngredientPath path, int upgradeIndex, Actions actions)
    {
        List<CraftableUpgradePanelData> panels =
            path.UpgradeToCraft is { } upgrade ? [new(upgrade, UpgradeIndex: upgradeIndex, XPLevelRequirement: unit.GetUpgradeLevelRequirement(upgradeIndex))] : [];
        foreach (var step in Enumerable.Reverse(path.UpgradeIngredientPath)) panels.Add(new(Player.UpgradeProgression.GetUpgrade(step.Id), step.Amount));
        // The popup of the missing part opens over this one at once.
        Start(unit, actions, panels, isAnimated: false);
        OnFind(path.TargetUpgradeIngredient, openInUpgradeFinder: true);
    }

    public void ShowNext(UpgradeIngredient ingredient)
    {
        _panels.Push(new(Player.UpgradeProgression.GetUpgrade(ingredient.Id), ingredient.Amount));
        Fill();
        TurnTo(isForward: true);
    }

    /// <param name="goToParentIfParentIsRefreshable">Whether to return to the upgrade above when the player has enough of the shown part.</param>
    public void Refresh(bool goToParentIfParentIsRefreshable)
    {
        if (IsHidden()) return;
        if (goToParentIfParentIsRefreshable && _panels.Count > 1 && Shown.NeededAmount is { } needed && Shown.UpgradeModel.GetAmount() >= needed) HandleOnBackButtonTapped();
        else Fill();
    }

    public void HandleOnBackButtonTapped()
    {
        _panels.Pop();
        Fill();
        TurnTo(isForward: false);
    }

    internal override int StepsBack => _panels.Count - 1;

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
        else if (_operationRequirements == OperationRequirements.MissingExtraRequirements)
            TooltipManager.ShowTitle(_buttonOff.SceneObject, ArrowPosition.Down, title => KalnLocalization.Ui.ApplyUnitUpgradePopup_MissingXp(title, Shown.XPLevelRequirement), useOldText: false);
        else if (ReasonOf(_operationRequirements) is { } term) FlyoutManager.ShowGenericMessage(term, _buttonOff.SceneObject);
    }

    /// <summary>For automatic players that test the game: taps the button, or opens the first missing part.</summary>
    /// <returns>Whether the hero has the upgrade now.</returns>
    public bool Debug_DoApplyOrCraftOrPressMissingIngredient()
    {
        var isApply = IsApply;
        if (_operationRequirements == OperationRequirements.Ready)
        {
            OnApplyTapped();
            return isApply;
        }
        foreach (var ingredient in Shown.UpgradeModel.GetCraftableIngredients() ?? [])
        {
            if (HasEnough(ingredient)) continue;
            if (Player.UpgradeProgression.GetUpgrade(ingredient.Id).IsCraftable()) ShowNext(ingredient);
            else OnFind(ingredient, openInUpgradeFinder: false);
            break;
        }
        return false;
    }

    protected override bool StandsBelow => true;

    protected override void Build()
    {
        _back = At(Act("", "button.icon", Body, () =>
        {
            if (!HasJustTurned) HandleOnBackButtonTapped();
        }, "left"), Align.UpperLeft, 24, -24, 88, 88);
        _back.SceneObject.Name = "Back";
        _headline = Text("", "caption.center", Body);
        _name = Text("", "title.center", Body);
        var columns = UpgradeSources.Columns(Body);
        var whole = Stack(columns, 24);
        _head = UpgradeHead.Create(whole);
        _tree = PartsTree.Create(whole);
        _reason = Text("", "body.center", whole);
        var ways = Stack(columns, 12);
        _ways = ways.SceneObject;
        _sources = UpgradeSources.Create(ways, this, Menus);
        _guild = AskGuildRow.Create(ways, Menus);
        _users = UpgradeUsers.Create(Body, this);
        _button = CostButton.Create(KalnLocalization.Ui.CraftableUpgradesApplyButton, "button.primary", Body, () =>
        {
            // The second of two quick taps is ignored after the popup has opened, but not after it has turned to another part, so that part and upgrade can be made quickly.
            if (!HasJustOpened || HasJustTurned) OnApplyTapped();
        });
        _button.Breathe(0.012f);
        _buttonOff = CostButton.Create(KalnLocalization.Ui.CraftableUpgradesCraftButton, "button.off", Body, OnApplyTapped);
        _cheat = Act("Cheat parts", "button", Body, AddMissingParts);
    }

    private void AddMissingParts()
    {
        foreach (var part in Shown.UpgradeModel.GetCraftableIngredients() ?? [])
            if (!HasEnough(part)) Player.UpgradeProgression.CheatAddUpgrade(part.Id, part.Amount - Player.UpgradeProgression.GetAmount(part.Id));
        Fill();
    }

    /// <param name="panels">The shown upgrade comes last, after those that lead to it.</param>
    private void Start(IUnitModel? unit, Actions actions, List<CraftableUpgradePanelData> panels, bool isAnimated = true)
    {
        (_unit, _actions) = (unit, actions);
        _headline.SceneObject.SetActive(unit != null);
        if (unit != null) _headline.Say(KalnLocalization.Ui.ApplyUnitUpgradePopup_Title, unit.GetRank());
        _panels.Clear();
        foreach (var panel in panels) _panels.Push(panel);
        Fill();
        if (IsHidden() && !isAnimated) ImmediatelyShow();
        else if (IsHidden()) AnimateShow();
        else TurnTo(isForward: true);
    }

    /// <summary>The parts have another size in a wide window, too.</summary>
    protected override void Fit()
    {
        if (_isWide != PageLayout.IsWide) Fill();
    }

    private void Fill()
    {
        ReturnAllTrackedInstancesToPool();
        _isWide = PageLayout.IsWide;
        var (upgrade, ingredients) = (Shown.UpgradeModel, Shown.UpgradeModel.GetCraftableIngredients() ?? []);
        _back.SceneObject.SetActive(_panels.Count > 1);
        _name.Say(KalnLocalization.Upgrades.UpgradeNameTerm(upgrade.Id));
        _head.Show(Menus.Player, upgrade, IsApply ? _unit : null, Shown.UpgradeIndex ?? 0, Shown.NeededAmount);
        _operationRequirements = IsApply ? _unit!.CanUpgradeBeApplied(Shown.UpgradeIndex!.Value) : Player.UpgradeProgression.CanUpgradeBeCrafted(upgrade.Id);
        _plan = _operationRequirements == OperationRequirements.MissingDependencies ? CraftingPlan.For(Player.UpgradeProgression, upgrade.Id, includeItself: !IsApply) : null;
        _tree.Show(ingredients.ConvertAll(it => PartOf(it, [])), Width - 80);

        var refusal = ReasonOf(_operationRequirements);
        var term = refusal ?? (Shown.IsUpgradeNeededToUpgradeAnAbility ? TermOf(KalnLocalization.Ui.CraftableUpgradesPopup_NeededForAbilityUpgradeDisclaimer) : "");
        _reason.SceneObject.SetActive(term != "");
        _reason.Say(term, ("LEVEL", Shown.XPLevelRequirement)).In(refusal != null ? "enemy+35" : "text");
        ShowSources();

        var isUsable = _operationRequirements is OperationRequirements.Ready or OperationRequirements.MissingResources;
        // While parts are missing, the list of heroes would only distract from them.
        if (IsApply && isUsable) _users.Show(Player, upgrade, _unit, _actions.OnSelectUnit);
        else _users.Hide();
        var gold = upgrade.GetGoldNeeded();
        var button = isUsable ? _button : _buttonOff;
        _button.SceneObject.SetActive(isUsable);
        _buttonOff.SceneObject.SetActive(!isUsable);
        _cheat.SceneObject.SetActive(Menus.Settings.IsCheatModeEnabled() && !ingredients.TrueForAll(HasEnough));
        button.Words.Say(IsApply ? TermOf(KalnLocalization.Ui.CraftableUpgradesApplyButton) : TermOf(KalnLocalization.Ui.CraftableUpgradesCraftButton));
        button.Show(Cost.Of(ResourceType.gold, gold, () => Player.resourceProgression.HasResourceAmount(ResourceType.gold, gold)));
        // When another hero needs the upgrade more, enter only selects the button at first.
        button.NeedsTap |= IsApply && isUsable && new UpgradeClaims(Player).IsKeptForOthers(_unit!.Id, upgrade.Id);
    }

    /// <summary>Describes a part for the tree. A missing part that is made of others shows its own parts.</summary>
    /// <param name="madeOfIt">The parts between this one and the shown upgrade, the nearest first.</param>
    private PartsTree.Part PartOf(UpgradeIngredient ingredient, List<UpgradeIngredient> madeOfIt)
    {
        var upgrade = Player.UpgradeProgression.GetUpgrade(ingredient.Id);
        var parts = HasEnough(ingredient) || madeOfIt.Count > 0 ? null : upgrade.GetCraftableIngredients()?.ConvertAll(it => PartOf(it, [ingredient]));
        return new(HasEnough(ingredient), text => text.Show(KalnLocalization.Upgrades.UpgradeNameTerm(ingredient.Id)), (tree, size) =>
        {
            var tile = new WidgetList<UpgradeIngredientWidget>(this, tree, size, size).Add();
            tile.Init(_ => HandleOnIngredientTapped(ingredient, madeOfIt, upgrade, tile)).Show(upgrade, ingredient.Amount);
            return tile;
        }, parts, Menus.Settings.IsCheatModeEnabled() ? by =>
        {
            Player.UpgradeProgression.CheatAddUpgrade(ingredient.Id, by);
            Fill();
        } : null);
    }

    private void HandleOnIngredientTapped(UpgradeIngredient ingredient, List<UpgradeIngredient> madeOfIt, IUpgradeModel upgrade, UpgradeIngredientWidget tile)
    {
        if (HasJustTurned) return;
        if (upgrade.IsCraftable())
        {
            foreach (var between in Enumerable.Reverse(madeOfIt)) ShowNext(between);
            ShowNext(ingredient);
        }
        else if (HasEnough(ingredient)) TooltipManager.ShowDynamicTooltip(tile.SceneObject, ArrowPosition.Down, KalnLocalization.Tooltips.Inventory_Upgrade(upgrade), replaceExistingTooltip: true);
        else OnFind(ingredient, openInUpgradeFinder: false);
    }

    private void OnFind(UpgradeIngredient ingredient, bool openInUpgradeFinder) => _actions.OnFind(PathTo(ingredient), openInUpgradeFinder);

    private void ShowSources()
    {
        var missing = _plan?.Missing ?? [];
        UpgradeSources.Fit(Body, missing.Count > 0);
        _ways.SetActive(missing.Count > 0);
        if (missing.Count == 0) return;
        var (part, amount) = missing.First();
        _sources.Show(_unit, Player.UpgradeProgression.GetUpgrade(part), amount, PathTo(new(part, Player.UpgradeProgression.GetAmount(part) + amount)), ImmediatelyHide);
        _guild.SceneObject.SetActive(Player.FeatureUnlocker.HasUnlockedGuilds());
        _guild.Show(Player.UpgradeProgression.GetUpgrade(part), missingLevel: null, ImmediatelyHide);
    }

    /// <summary>The path back to the part, for when the player returns from looking for it.</summary>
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
        OperationRequirements.MissingDependencies or OperationRequirements.MissingObject => TermOf(KalnLocalization.Ui.CraftableUpgradesPopup_NotEnoughIngredients),
        _ => null,
    };
}
