using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

// Ranks, and the upgrades that lead to them
public sealed partial class KalnHeroDetailsScreen
{
    private const int UpgradesOfRank = 6;

    private const float UpgradeSize = 104;

    private readonly List<UnitUpgradeWidget> _upgrades = [];
    private TextLabel _rankName = null!, _rankProgress = null!;
    private readonly List<Image> _rankLinks = [];
    private Image _rankIcon = null!, _rankSign = null!;
    private Button _promoteButton = null!;
    private HeroDetailsScreenPromotionSequence _promotionSequence = null!;

    public void RefreshUpgrades()
    {
        var (upgrades, rank) = (_currentUnit.GetUpgrades(), _currentUnit.GetRank());
        for (var i = 0; i < _upgrades.Count; i++)
        {
            if (i >= upgrades.Count)
            {
                _upgrades[i].Hide();
                continue;
            }
            _upgrades[i].Show(_currentUnit.Id, upgrades[i], _player.UpgradeProgression.GetUpgrade(upgrades[i].UpgradeId!));
            _upgrades[i].Tell(_currentUnit);
        }
        var applied = upgrades.Count(upgrade => upgrade.Applied);
        (_rankSign.Sprite, _rankSign.Color) = KalnVisuals.RankSprite(rank);
        _rankName.Say(KalnLocalization.Units.RankNameTerm(rank));
        if (_currentUnit.IsMaxRank()) _rankProgress.Say(MaxRankTerm);
        // Tells what the next rank brings: new upgrades, and for a hero with a star also better values of the upgrades that were applied before. The first star has no such effect.
        else if (DoesNextRankOpenUpgrades)
            _rankProgress.Say(_player.UnitProgression.GetCurrentProgressionIndex(_currentUnit.Id) > 0 ? "UI/HeroDetailsScreen_RankOpens_Stars" : "UI/HeroDetailsScreen_RankOpens", ("RANK", KalnLocalization.Units.RankNameTerm(rank + 1)), ("AMOUNT", UnitProgression.NUM_PROGRESS_UPGRADE_SLOTS));
        else _rankProgress.Say("UI/HeroDetailsScreen_RankProgress", ("APPLIED", applied), ("ALL", upgrades.Count), ("RANK", KalnLocalization.Units.RankNameTerm(rank + 1)));
        // Upgrades can be applied in any order. The line between two of them is lit when both are applied, and all lines when the rank is complete.
        foreach (var (i, link) in _rankLinks.Index())
            link.SceneObject.SetActive(applied == upgrades.Count || i + 1 < upgrades.Count && upgrades[i].Applied && upgrades[i + 1].Applied);
        ShowNextAction();
    }

    public void HandleOnUpgradeTapped(UnitUpgrade unitUpgrade)
    {
        if (_currentUnit.IsPendingPromotion()) return;
        var model = _player.UpgradeProgression.GetUpgrade(unitUpgrade.UpgradeId!);
        if (unitUpgrade.Applied) TellUpgrade(unitUpgrade);
        else if (model.IsCraftable() && model.GetAmount() == 0) ViewCommandExecutor.ShowCraftableUnitUpgradePopup(_currentUnit, unitUpgrade, null!);
        else ViewCommandExecutor.ShowApplyUnitUpgradePopup(_currentUnit, unitUpgrade);
    }

    /// <summary>Explains an upgrade: its effect, and what is missing to apply it.</summary>
    private void TellUpgrade(UnitUpgrade unitUpgrade)
    {
        var (model, level) = (_player.UpgradeProgression.GetUpgrade(unitUpgrade.UpgradeId!), _currentUnit.GetUpgradeLevelRequirement(unitUpgrade.Index));
        var rows = unitUpgrade.Applied ? KalnLocalization.Tooltips.AppliedUpgrade(model) : KalnLocalization.Tooltips.Inventory_Upgrade(model);
        if (!unitUpgrade.Applied && level > _currentUnit.GetXp().CurrentLevel)
            rows.AddSeparator().AddInfo(text => KalnLocalization.Ui.ApplyUnitUpgradePopup_MissingXp(text, level));
        if (!unitUpgrade.Applied && model.GetAmount() == 0) rows.AddSeparator().AddInfo(KalnLocalization.Ui.ApplyUnitUpgradePopup_MissingUpgrade);
        // The number of heroes who could use the upgrade. All of them have a green dot for it, even if there is only one.
        var waiting = unitUpgrade.Applied || model.GetAmount() == 0 ? 0 : _player.UnitProgression.GetUnlockedUnits().Count(unit => unit.GetUpgrades().Exists(it =>
            it.UpgradeId == model.Id && !it.Applied && _player.ImprovementCalculator.GetForUnitUpgrade(unit.Id, it.Index).Level == ImprovementLevel.Green));
        if (waiting > model.GetAmount()) rows.AddSeparator().AddInfo(text => text.Show("UI/HeroDetailsScreen_SharedUpgrade", ("OWNED", model.GetAmount()), ("PLACES", waiting)));
        TooltipManager.ShowDynamicTooltip(_upgrades[unitUpgrade.Index].SceneObject, ArrowPosition.Down, rows, replaceExistingTooltip: true);
    }

    /// <summary>Opens the part of the page for a step that the player has chosen elsewhere. Steps that have a button on the page need nothing.</summary>
    public void OpenStep(HeroStepKind kind)
    {
        // A tutorial shows the way itself, unless it is waiting for another page.
        if (Globals.Get()?.tutorialManager?.IsTutorialInSight() == true) return;
        if (kind == HeroStepKind.Ability) ShowAbility(_currentUnit.CanAbilityBeUpgraded(true) == OperationRequirements.Ready ? _currentUnit.GetPrimaryAbility() : _currentUnit.GetSecondaryAbility());
        else if (kind == HeroStepKind.Upgrade) OpenReadyUpgrade();
    }

    /// <summary>Opens an upgrade that can be applied: first one that no other hero needs more, then any with a green dot.</summary>
    private void OpenReadyUpgrade()
    {
        UpgradeClaims claims = new(_player);
        var ready = _currentUnit.GetUpgrades().FindAll(it => !it.Applied && it.UpgradeId != null && _currentUnit.CanUpgradeBeApplied(it.Index) == OperationRequirements.Ready);
        if (ready.Count > 0) HandleOnUpgradeTapped(ready.MinBy(it => claims.IsKeptForOthers(_currentUnit.Id, it.UpgradeId!)));
    }

    /// <summary>Updates the page after an upgrade was applied.</summary>
    public void HandleUnitUpgradeApplied(int upgradeIndex, UnitStats changedStats)
    {
        if (_currentUnit == null) return;
        // The books are closed, as they cover the statistics that have grown.
        OnCloseXpBooks();
        RefreshStats();
        RefreshPower();
        AnimateStats(changedStats);
        SoundPlayer.Instance?.OnUpgradeApplied();
        RefreshUpgrades();
        var upgrade = _currentUnit.GetUpgrades()[upgradeIndex];
        _upgrades[upgradeIndex].ShowAsApplied(_currentUnit.Id, upgrade, _player.UpgradeProgression.GetUpgrade(upgrade.UpgradeId!));
        if (_currentUnit.IsPendingPromotion()) _promoteButton.Pop(0.35f);
    }

    public void ShowWhereToFindUpgradePopup(string upgradeId)
    {
        if (GetUpgradeForId(upgradeId) is { } upgrade) ViewCommandExecutor.ShowApplyUnitUpgradePopup(_currentUnit, upgrade, openInUpgradeFinder: true);
    }

    public void ShowWhereToFindUpgradePopup(CraftableUpgradeIngredientPath path)
    {
        if (GetUpgradeForId(path.UpgradeToCraft!.Id) is { } upgrade) ViewCommandExecutor.ShowCraftableUnitUpgradePopup(_currentUnit, upgrade, path);
    }

    public UnitUpgrade? GetUpgradeForId(string upgradeId)
    {
        foreach (var upgrade in _currentUnit.GetUpgrades())
            if (upgrade.UpgradeId == upgradeId) return upgrade;
        return null;
    }

    /// <summary>Opens the first upgrade that is not applied, for automatic players that test the game.</summary>
    /// <returns>Null when all are applied.</returns>
    public UnitUpgrade? Debug_OpenFirstUnappliedUpgrade()
    {
        foreach (var (i, upgrade) in _currentUnit.GetUpgrades().Index())
        {
            if (upgrade.Applied) continue;
            _upgrades[i].HandleOnTapped();
            return upgrade;
        }
        return null;
    }

    /// <summary>The command calls <see cref="PlayPromotionTimeline"/> before it returns.</summary>
    public void HandleOnPromoteTapped()
    {
        var (before, power) = (_currentUnit.GetStats(), _currentUnit.GetPower());
        ViewCommandExecutor.PromoteUnit(_currentUnit.Id);
        var after = _currentUnit.GetStats();
        _stats.ShowDifferences(after.Health - before.Health, after.Damage - before.Damage, after.FixedArmor - before.FixedArmor);
        _powerDifference.Text = _currentUnit.GetPower() - power is not 0 and var gained ? $"{gained:+#;-#}" : "";
    }

    public void PlayPromotionTimeline()
    {
        if (_currentUnit == null) return;
        OnCloseXpBooks();
        foreach (var upgrade in _upgrades) upgrade.SetShowGreenDot(false);
        _promotionSequence.Show(_currentUnit.GetRank(), !_currentUnit.IsMaxRank());
    }

    public void ResetPromotionSequence() => _promotionSequence.ResetAnimations();

    private void BuildUpgrades()
    {
        var area = Stack(_growth, 12);
        _ranks = area.RectTransform;
        var head = Row(area);
        _rankName = Text("", "heading", head).Grow();
        _rankProgress = Text("", "caption", head).Tell(HandleOnRankTapped);
        var row = Row(area, 44);
        row.ChildAlignment = Align.MiddleCenter;
        var rail = Shape.New<Image>("Rail", "bar", row).Stretch(50, 48, 50, 48);
        rail.SceneObject.Add<LayoutElement>().Ignore = true;
        for (var i = 0; i < UpgradesOfRank; i++)
        {
            var link = Shape.New<Image>("Link", "bar.fill.green", rail).Stretch(2, 2, 2, 2);
            (link.RectTransform.AnchorMin, link.RectTransform.AnchorMax) = (new((float)i / UpgradesOfRank, 0), new((i + 1f) / UpgradesOfRank, 1));
            _rankLinks.Add(link);
            _upgrades.Add(UnitUpgradeWidget.Create(row, UpgradeSize).Init(_player.ImprovementCalculator, HandleOnUpgradeTapped, TellUpgrade));
        }
        // Tab and the arrows begin at the upgrades, as players mostly open the page for them.
        _upgrades[0].SceneObject.Add<KeysBeginHere>();
        _rankIcon = Panel("plate.gold", row, Align.MiddleCenter, 0, 0, 122, 108).Flow();
        _rankSign = Sign("medal", "text", _rankIcon, Align.MiddleCenter, 0, 2, 66);
        _rankIcon.Tell(HandleOnRankTapped);
        _promoteButton = Act("UI/HeroDetailsScreen_Promote", "button.primary", _growth, HandleOnPromoteTapped, "medal").Breathe(0.012f);
        _promotionSequence = HeroDetailsScreenPromotionSequence.Create(this, Head, () => MaxRankTerm, RefreshStats, ShowNewRank, RefreshPower, RefreshEvolveCosts);
    }

    /// <summary>Shows the new rank. The next level is updated too, as it may open upgrades of this rank.</summary>
    private void ShowNewRank()
    {
        RefreshUpgrades();
        RefreshXp();
    }

    /// <summary>Shows the button for the next rank and the costs of the next star. Both can be visible together.</summary>
    private void ShowNextAction()
    {
        _promoteButton.SceneObject.SetActive(_currentUnit.IsPendingPromotion());
        _evolveArea.SceneObject.SetActive(_hasNextStep && !AreBooksOpen && !_currentUnit.IsLocked());
    }

    private void HandleOnRankTapped() => TooltipManager.ShowTitleDescription(_rankIcon.SceneObject, ArrowPosition.Down, (title, description) =>
    {
        KalnLocalization.Tooltips.HeroDetails_Rank(title, description, _currentUnit.Id, _currentUnit.GetRank(), _currentUnit.IsPendingPromotion());
        // The last rank has another text, as no further one follows.
        if (_currentUnit.IsMaxRank()) description.Show(MaxRankTerm);
        else if (DoesNextRankOpenUpgrades)
            description.Show("UI/HeroDetailsScreen_Rank_Tooltip_Opens", ("UNIT_NAME", KalnLocalization.Units.UnitShortNameTerm(_currentUnit.Id)), ("AMOUNT", UnitProgression.NUM_PROGRESS_UPGRADE_SLOTS));
    });

    /// <summary>Whether the hero can be promoted now to a rank that opens upgrades. The last rank of a rarity opens none.</summary>
    private bool DoesNextRankOpenUpgrades => _currentUnit.IsPendingPromotion()
        && _currentUnit.GetRank() + 1 < _player.UnitProgression.GetMaxRankForProgressionIndex(_player.UnitProgression.GetCurrentProgressionIndex(_currentUnit.Id), _currentUnit.Id);

    private string MaxRankTerm => _currentUnit.GetRarity() == UnitRarity.Legendary ? "UI/HeroDetailsScreen_MaxRank" : "UI/HeroDetailsScreen_MaxRankForRarity";
}
