using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public enum UpgradeAbilityPopupState { Upgradable = 0, Locked = 1, MaxLevel = 2, MissingXpLevel = 3 }

public sealed partial class MenuSystems
{
    public IMenu<UpgradeAbilityPopup> upgradeAbility => field ??= Create<UpgradeAbilityPopup>();
}

/// <summary>An ability with its description, the changes by its next level, and the costs for it.</summary>
public sealed class UpgradeAbilityPopup : PanelPopup
{
    /// <param name="NextLevelConfig">The configuration of the next level; null at the last one.</param>
    public readonly record struct AbilityData(
        KalnMeta.UnitAbility UnitAbility, StatefulAbilityConfiguration Config, StatefulAbilityConfiguration? NextLevelConfig, string UnitId, bool IsReleased, bool IsMachineOfWar);

    private const float IconSize = 250, CostSize = 150;

    private Image _abilityIcon = null!, _lockedIcon = null!;
    private Localize _abilityName = null!, _abilityType = null!, _attackType = null!, _description = null!, _ammunition = null!, _nextDescription = null!, _requirement = null!, _disclaimer = null!;
    private TextLabel _currentLevel = null!, _nextLevel = null!;
    private SceneObject _next = null!, _actions = null!;
    private WidgetList<ResourceIngredientWidget> _costs = null!;
    private CostButton _upgrade = null!;
    private Action? _onUpgrade;

    /// <summary>Shows the ability again in its present state.</summary>
    internal Action? ShowAgain { private get; set; }

    private UpgradeAbilityPopupState _state;

    public void ShowUpgradeable(AbilityData ability, List<ResourceAmount> upgradeCosts, Action onUpgrade)
    {
        Show(UpgradeAbilityPopupState.Upgradable, ability, onUpgrade);
        // Abilities of machines of war are upgraded on the machine's page, so that only the tokens are shown.
        if (ability.IsMachineOfWar) ShowTokens(upgradeCosts);
        else ShowCosts(upgradeCosts, isUsable: true);
    }

    /// <param name="xpLevel">The level that the hero needs first.</param>
    public void ShowMissingXpLevel(AbilityData ability, Level xpLevel, List<ResourceAmount> upgradeCosts, Action onUpgrade)
    {
        Show(UpgradeAbilityPopupState.MissingXpLevel, ability, onUpgrade);
        if (ability.IsMachineOfWar)
        {
            ShowTokens(upgradeCosts);
            return;
        }
        Require(text => KalnLocalization.Ui.UpgradeAbilityPopup_XpLevelRequirementMissing(text, xpLevel));
        ShowCosts(upgradeCosts, isUsable: false);
    }

    public void ShowMaxLevel(AbilityData ability)
    {
        Show(UpgradeAbilityPopupState.MaxLevel, ability, null);
        Require(static text => KalnLocalization.Abilities.UpgradeFlyout(text, UpgradeAbilityPopupState.MaxLevel));
    }

    /// <param name="unitIsLocked">Whether the hero itself is still locked.</param>
    /// <param name="upgradeCosts">The costs of the ability's first level, for the counters in the resource bar.</param>
    public void ShowLocked(AbilityData ability, bool unitIsLocked, UnitRarity rarityNeeded, List<ResourceAmount> upgradeCosts)
    {
        Show(UpgradeAbilityPopupState.Locked, ability, null);
        if (!unitIsLocked) Require(text => KalnLocalization.Ui.UpgradeAbilityPopup_UnlockText(text, rarityNeeded));
        ShowTokens(upgradeCosts);
    }

    /// <summary>Updates the popup, as missing resources may be there now.</summary>
    public void Refresh()
    {
        if (!IsHidden()) ShowAgain?.Invoke();
    }

    protected override void OnStartedHiding()
    {
        base.OnStartedHiding();
        Menus.resourcesBar.Try(static bar => bar.StandOver(null));
    }

    public void ExecuteVisualUpgrade()
    {
        SoundPlayer.Instance?.OnAbilityUpgrade();
        _abilityIcon.Pop(0, 1.7f);
        _currentLevel.Pop(0.15f, 1.7f);
    }

    /// <summary>Tells why the next level can't be bought. Does nothing when it can.</summary>
    public void ShowUpgradeFlyout()
    {
        if (WhyNot() is { } reason) FlyoutManager.ShowGenericMessage(reason, _upgrade.SceneObject);
    }

    protected override void Build()
    {
        var head = Row(Body);
        head.ChildAlignment = Align.MiddleCenter;
        _abilityIcon = Picture(null, head, Align.MiddleCenter, 0, 0, IconSize, IconSize).Flow();
        var rays = Light("gold/60", _abilityIcon, Align.MiddleCenter, 0, 0, 900, 760, "rays");
        rays.Transform.SetParent(Body, false);
        rays.GetOrAddComponent<LayoutElement>().Ignore = true;
        rays.Transform.SiblingIndex = 0;
        At(rays, Align.UpperCenter, 0, 210, 900, 760).Spin(5);
        _lockedIcon = Sign("lock", "text", _abilityIcon, Align.MiddleCenter, 0, 0, 96);
        _abilityName = Words("title.center");
        var kind = Row(Body, 20);
        kind.ChildAlignment = Align.MiddleCenter;
        _abilityType = Text("", "body", kind).In("gold+30").SceneObject.Add<Localize>();
        _attackType = Text("", "body", kind).In("cyan+45").SceneObject.Add<Localize>();
        // The number of each level stands above its description.
        _currentLevel = Text("", "heading.center", Body).In("muted+20");
        _description = Words("body.center");
        _ammunition = Words("caption.center");
        var next = Stack(Body, 8, "pill.low");
        next.Padding = new(28, 28, 18, 20);
        _next = next.SceneObject;
        _nextLevel = Text("", "heading", next).In("green+15");
        _nextDescription = Text("", "body", next).SceneObject.Add<Localize>();
        _requirement = Words("body.center");
        _disclaimer = Words("caption.center");
        var actions = Row(Body, 16);
        _actions = actions.SceneObject;
        _costs = new(this, Row(actions, 14), CostSize, CostSize);
        _upgrade = CostButton.Create("UI/HeroDetailsScreen_UpgradeAbility", "button.primary", actions, OnUpgradeTapped, height: CostSize).Grow().TellWhyNot(WhyNot).TaughtAs(TutorialType.UpgradeAbilityButton);

        Localize Words(string style) => Text("", style, Body).SceneObject.Add<Localize>();
    }

    private void Show(UpgradeAbilityPopupState state, AbilityData data, Action? onUpgrade)
    {
        FpsTracker.GetSingleton().BeginContext("UpgrAb");
        ReturnAllTrackedInstancesToPool();
        (_state, _onUpgrade) = (state, onUpgrade);
        var (ability, id) = (data.UnitAbility, data.UnitAbility.Id ?? "");
        _abilityIcon.Sprite = data.IsReleased ? KalnVisuals.AbilitySprite(id, ability.IsActive) : KalnVisuals.GeneralUnknownSprite();
        _abilityIcon.Material = ability.IsLocked ? KalnVisuals.GetUIGreyScaleMaterial() : null;
        // The icon is darker when it is locked, so that the lock stands out.
        _abilityIcon.Color = ability.IsLocked ? new(0.6f, 0.6f, 0.6f) : Color.White;
        _lockedIcon.SceneObject.SetActive(state == UpgradeAbilityPopupState.Locked);
        KalnLocalization.Abilities.Name(_abilityName, id, data.IsReleased, ability.IsActive);
        KalnLocalization.Abilities.AbilityType(_abilityType, ability.IsActive, data.IsMachineOfWar, ability.IsPrimary);
        _attackType.SceneObject.SetActive(data.Config.AttackRangeType is AttackRangeType.Melee or AttackRangeType.Ranged);
        KalnLocalization.Abilities.AttackType(_attackType, data.Config.AttackRangeType);
        KalnLocalization.Abilities.CurrentLevelDescription(_description, id, data.Config, data.UnitId, data.IsReleased, ability.IsActive);
        var shot = data.IsReleased ? KalnLocalization.Abilities.AmmoCost(data.Config) : null;
        _ammunition.SceneObject.SetActive(shot != null);
        shot?.On(_ammunition);
        _currentLevel.Say(KalnLocalization.Abilities.Level, data.Config.AbilityState.Level);
        _next.SetActive(data.NextLevelConfig != null);
        if (data.NextLevelConfig is { } next)
        {
            _nextLevel.Say(KalnLocalization.Abilities.Level, next.AbilityState.Level);
            // Both descriptions are mostly the same sentence, so that the differences are coloured.
            if (data.IsReleased) KalnLocalization.Abilities.NextLevelDescription(_nextDescription, id, next, data.UnitId);
            else KalnLocalization.Abilities.CurrentLevelDescription(_nextDescription, id, next, data.UnitId, isReleased: false, ability.IsActive);
            _nextDescription.Label.Text = MarkChanges(_description.Label.Text, _nextDescription.Label.Text);
        }
        _requirement.SceneObject.SetActive(false);
        _disclaimer.SceneObject.SetActive(data.IsMachineOfWar);
        if (data.IsMachineOfWar) KalnLocalization.Ui.UpgradeAbilityPopup_MachineOfWarDisclaimer(_disclaimer);
        _actions.SetActive(false);
        if (IsHidden()) AnimateShow();
    }

    private void Require(Action<Localize> say)
    {
        say(_requirement);
        _requirement.SceneObject.SetActive(true);
    }

    /// <summary>Colours the words of the second text that differ from the first.</summary>
    internal static string MarkChanges(string before, string after)
    {
        var (old, now) = (before.Split(' '), after.Split(' '));
        return old.Length != now.Length ? after : string.Join(' ', now.Select((word, i) => word == old[i] ? word : $"<color=#5FD86B>{word}</color>"));
    }

    private void ShowTokens(List<ResourceAmount> costs)
    {
        // In a wide window the popup covers the resource bar, so that its own tiles show the amounts.
        if (!PageLayout.IsWide && costs.Find(static it => it.Category.IsAbilityToken()) is { Amount: > 0, Id: { } alliance } tokens)
        {
            ViewCommandExecutor.ShowResourceBarAbilityTokens(tokens.Category, alliance, AnimateHide);
            Menus.resourcesBar.Get()!.StandOver(this);
        }
    }

    private void ShowCosts(List<ResourceAmount> costs, bool isUsable)
    {
        _actions.SetActive(true);
        ShowTokens(costs);
        ResourceAmount? gold = null;
        foreach (var cost in costs)
        {
            if (cost.GetResourceType() == ResourceType.gold) gold = cost;
            else _costs.Add().Show(cost);
        }
        if (gold is { } price) _upgrade.Show(Cost.Of(ResourceType.gold, price.Amount, () => Menus.Player.resourceProgression.GetResourceAmount(ResourceType.gold) >= price.Amount));
        else _upgrade.Show();
        // Enter only selects the button at first even when the upgrade costs no gold, as tokens are precious, too.
        _upgrade.NeedsTap = true;
        // What is missing is red, and a tap leads to it.
        _upgrade.ShowReady(() => isUsable && costs.TrueForAll(cost => Menus.Player.resourceProgression.HasResourceAmount(cost.Category, cost.Id!, cost.Amount)));
    }

    private Action<Localize>? WhyNot() => _state is UpgradeAbilityPopupState.Locked or UpgradeAbilityPopupState.MissingXpLevel ? text => KalnLocalization.Abilities.UpgradeFlyout(text, _state) : null;

    private void OnUpgradeTapped()
    {
        if (WhyNot() != null) ShowUpgradeFlyout();
        else _onUpgrade?.Invoke();
    }
}
