/*
 * Fills the sides of the page with a hero's items and abilities, and its body with the upgrade
 * costs of a machine of war. BuildSides and BuildMachine create the widgets once, and the refresh
 * methods fill them from the current unit. Changes to items go through RefreshWorn, which redraws
 * items, statistics and power together. A change made while the page is covered is only marked,
 * and ResolveDirtyItem catches up on it later.
 */
using Engine;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

// A hero's items and abilities, and the upgrades of a machine of war
public sealed partial class KalnHeroDetailsScreen
{
    private const float SideSize = 132, EndOfSides = 674;

    /// <summary>
    /// Indexed by the number of the ItemSlot, so the order in which BuildSides adds the slots has
    /// to match the enum's values.
    /// </summary>
    private readonly List<UnitItemSlotWidget> _itemSlots = [];
    /// <summary>
    /// The first belongs to the primary ability and the second to the secondary one; the refresh
    /// tells them apart by position alone.
    /// </summary>
    private readonly List<MachineOfWarAbilityUpgradeCostsWidget> _machineOfWarAbilityUpgradeCosts = [];
    private WidgetList<AbilityWidget> _abilityWidgets = null!;
    private AbilityWidget? _activeAbilityWidget, _passiveAbilityWidget;
    private SceneObject _items = null!, _machine = null!;
    private bool _equippedItemDirty;

    public void RefreshItems()
    {
        // Cleared before the test for machines of war, so that the mark doesn't outlive the
        // refresh for a unit without item slots.
        MarkEquippedItemClean();
        if (_currentUnit.IsMachineOfWar()) return;
        foreach (var slot in _itemSlots)
        {
            // Each slot is emptied first and the worn items are put in afterwards. Without this,
            // an item taken off, or one of the hero shown before, would stay visible.
            slot.HideItem();
            slot.RefreshSlot(_currentUnit.Id, _currentUnit.GetEligibleItemCategory(slot.ItemSlot), slot.ItemSlot == ItemSlot.Slot3 && !_currentUnit.HasTrinketSlotUnlocked());
        }
        foreach (var worn in _currentUnit.GetItems())
            if (_player.itemProgression.GetItem(worn.ItemId) is { } item) _itemSlots[(int)worn.Slot].ShowItem(item);
    }

    /// <summary>Remembers that an item was changed while another page covered this one.</summary>
    public void MarkEquippedItemDirty() => _equippedItemDirty = true;
    public void MarkEquippedItemClean() => _equippedItemDirty = false;

    /// <summary>
    /// RefreshWorn clears the mark by way of RefreshItems, so a second call does nothing until an
    /// item is marked again.
    /// </summary>
    public void ResolveDirtyItem()
    {
        if (_equippedItemDirty) RefreshWorn();
    }

    public void RefreshAbilities()
    {
        // The widgets of the previous refresh go back to the pool before new ones are added,
        // otherwise they would pile up in the column. Both are null at the first call.
        foreach (var old in (ReadOnlySpan<AbilityWidget?>)[_activeAbilityWidget, _passiveAbilityWidget])
            if (old != null) WidgetPool.ReturnTrackedInstance(old);
        (_activeAbilityWidget, _passiveAbilityWidget) = (_abilityWidgets.Add(), _abilityWidgets.Add());
        _activeAbilityWidget.TaughtAs(TutorialType.HdsActiveAbilityButton).SceneObject.Name = "ActiveAbility";
        _passiveAbilityWidget.TaughtAs(TutorialType.HdsPassiveAbilityButton).SceneObject.Name = "PassiveAbility";
        var (isReleased, rarity) = (_currentUnit.GetLockedType() != UnitLockedType.ComingSoon, _currentUnit.GetRarity());
        Show(_activeAbilityWidget, _currentUnit.GetPrimaryAbility(), OnActiveAbilityPressed);
        Show(_passiveAbilityWidget, _currentUnit.GetSecondaryAbility(), OnPassiveAbilityPressed);

        void Show(AbilityWidget widget, KalnMeta.UnitAbility ability, Action<SceneObject> onClicked)
        {
            // Machines of war pass no level for an unlocked ability, so null stands for "don't
            // show one" here and isn't an error.
            if (ability.IsLocked) widget.ShowLocked(ability.Id, ability.IsActive, rarity, onClicked, isReleased);
            else widget.ShowUnlocked(ability.Id, ability.IsActive, _currentUnit.IsMachineOfWar() ? null : ability.Level, rarity, onClicked, isReleased);
            widget.TellAtRest(anchor => TellAbility(anchor, ability));
            // Improvements are looked up only for an unlocked ability of an unlocked hero, and not
            // for machines of war.
            if (!ability.IsLocked && !_currentUnit.IsLocked() && !_currentUnit.IsMachineOfWar()) widget.RefreshImprovementWidget(_currentUnit.Id, ability.IsPrimary);
        }
    }

    private void TellAbility(SceneObject anchor, KalnMeta.UnitAbility ability) => TooltipManager.ShowTitleDescription(anchor, ArrowPosition.Down, (title, text) =>
    {
        var isReleased = _currentUnit.GetLockedType() != UnitLockedType.ComingSoon;
        KalnLocalization.Abilities.Name(title, ability.Id!, isReleased, ability.IsActive);
        var config = ability.IsPrimary ? _currentUnit.GetPrimaryAbilityConfig() : _currentUnit.GetSecondaryAbilityConfig();
        KalnLocalization.Abilities.CurrentLevelDescription(text, ability.Id!, config, _currentUnit.Id, isReleased, ability.IsActive);
        // Has to follow the description, as it appends a line to the text written there. Abilities
        // without an ammo cost, and units that are only announced, get no such line.
        if (isReleased && KalnLocalization.Abilities.AmmoCost(config) is { } shot) text.Label.Text += "\n" + shot.Text;
    });

    public void OnActiveAbilityPressed(SceneObject anchor) => ShowAbility(_currentUnit.GetPrimaryAbility());
    public void OnPassiveAbilityPressed(SceneObject anchor) => ShowAbility(_currentUnit.GetSecondaryAbility());

    public void RefreshMachineOfWarAbilityUpgradeCosts()
    {
        // Also covers a missing unit, since the comparison with null isn't true. This matters
        // because the method is handed to other widgets as a callback.
        if (_currentUnit?.IsMachineOfWar() != true || IsHidden()) return;
        foreach (var (i, costs) in _machineOfWarAbilityUpgradeCosts.Index()) costs.Show(_currentUnit, isPrimaryAbility: i == 0);
    }

    public void HandleUnitUpgradeCrafted() => RefreshMachineOfWarAbilityUpgradeCosts();

    /// <summary>
    /// A locked third slot only explains which rarity opens it. Otherwise the equipment popup
    /// opens, and the page is refreshed after each change made in it.
    /// </summary>
    public void HandleOnItemTapped(ItemSlot slot)
    {
        if (slot == ItemSlot.Slot3 && !_currentUnit.HasTrinketSlotUnlocked())
        {
            var units = _player.UnitProgression;
            var rarity = units.GetRarityForProgressionIndex(units.ProgressionLevelNeededToUnlockTrinketSlot(), _currentUnit.Id);
            TooltipManager.ShowTitleDescription(
                _itemSlots[(int)slot].SceneObject, ArrowPosition.Down,
                (title, description) => KalnLocalization.Tooltips.HeroDetails_LockedItemSlot(title, description, _currentUnit.GetEligibleItemCategory(slot), rarity));
        }
        else
        {
            // Taken before the popup opens, as ShowGrowth later compares the hero with these
            // values.
            var (before, power, hasEquipped) = (_currentUnit.GetStats(), _currentUnit.GetPower(), false);
            ViewCommandExecutor.ShowEquipmentPopup(_currentUnit.Id, slot, HandleOnItemEquipped, (_, _) => RefreshWorn(), _ => RefreshWorn(), (_, _) => RefreshWorn());
            // The grown statistics are animated when the popup has closed.
            Menus.itemEquipment.Try(popup => popup.SubscribeOneShotToFinishedHiding(_ =>
            {
                // Putting on an item is enough, even if power fell. Other changes in the popup are
                // animated only if power rose.
                if (hasEquipped || _currentUnit.GetPower() > power) ShowGrowth(before, power);
            }));

            // The reported change is ignored, because ShowGrowth compares with the state from
            // before the popup. Several swaps in a row are thus animated as one sum.
            void HandleOnItemEquipped(ItemSlot at, IItemModel item, UnitStats changedStats)
            {
                hasEquipped = true;
                RefreshWorn();
            }
        }
    }

    /// <summary>
    /// Shows the final values first and then animates the way there. Subtract works in place, so
    /// the new statistics turn into the difference: 540 health after 500 before leaves 40.
    /// </summary>
    private void ShowGrowth(UnitStats before, int power)
    {
        if (IsHidden()) return;
        RefreshWorn();
        var change = _currentUnit.GetStats();
        change.Subtract(before);
        AnimateStats(change);
        _power.Count(power, _currentUnit.GetPower());
    }

    private void RefreshWorn()
    {
        RefreshItems();
        RefreshStats();
        RefreshPower();
    }

    /// <summary>
    /// Closes the books first, so that the page behind the popup is back to its usual parts.
    /// </summary>
    private void ShowAbility(KalnMeta.UnitAbility ability)
    {
        OnCloseXpBooks();
        ViewCommandExecutor.ShowAbilityPopup(_currentUnit, ability);
    }

    private void BuildSides()
    {
        var items = Stack(Head, 22);
        // Three slots and the two gaps of 22 between them make up the height: 3 * 132 + 44 = 440.
        _items = At(items, Align.UpperLeft, 4, -206, SideSize, SideSize * 3 + 44).SceneObject;
        foreach (var slot in Enum.GetValues<ItemSlot>()) _itemSlots.Add(UnitItemSlotWidget.Create(items, SideSize).Init(slot, _player.ImprovementCalculator, HandleOnItemTapped));
        var abilities = At(Stack(Head, 30), Align.UpperRight, -8, -206, SideSize, SideSize * 3 + 60);
        _abilityWidgets = new(this, abilities, SideSize, SideSize);
        // Sits below the two abilities, in the third place of their column: 206 + 2 * (132 + 30) =
        // 530 from the top. A change to the size or the gap of the column has to be repeated here.
        _banner = UnitFactionBanner.Create(Head, Align.UpperRight, -22, -206 - (SideSize + 30) * 2, 104, 148).Tell(HandleOnFactionTraitTapped);
    }

    private void BuildMachine()
    {
        var area = Stack(Body, 18);
        _machine = area.SceneObject;
        _traitsOfMachine = new(this, Stack(area, 0));
        // Each widget gets the refresh of both as its callback, so that an upgrade paid in one
        // also updates what the other shows.
        for (var i = 0; i < 2; i++)
            _machineOfWarAbilityUpgradeCosts.Add(MachineOfWarAbilityUpgradeCostsWidget.Create(this, area).Init(_player, ViewCommandExecutor, FlyoutManager, RefreshMachineOfWarAbilityUpgradeCosts));
    }
}
