/*
 * Shows a hero's rarity and stars, the price of its next step and the button that takes it.
 * BuildEvolve makes the widgets once and must run before RefreshEvolveCosts, which fills them for
 * _currentUnit. A refresh chooses between two views: a pending step shows the button and its
 * gains, otherwise words name the next star or rarity. Taps lead to other screens through
 * ViewCommandExecutor, and their callbacks come back here to refresh.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

// Stars and rarity, and what the next step takes
public sealed partial class KalnHeroDetailsScreen
{
    private const float CostSize = 134;

    private WidgetList<ResourceWidget> _evolveCostWidgets = null!;
    /// <summary>
    /// The cost widgets now on display, kept so that the next refresh can hand them back to the
    /// pool.
    /// </summary>
    private readonly List<ResourceWidget> _shownCosts = [];
    private RectTransform _evolveArea = null!;
    private Button _evolveButton = null!;
    private ImprovementWidget _evolveReady = null!;
    private Localize _evolveButtonText = null!;
    private TextLabel _nextStep = null!;
    private SceneObject _nextStepWords = null!;
    private bool _hasNextStep;

    public void RefreshUnitRarity()
    {
        // A hero without a rarity is shown as Common. The value picks both style and text: Rare
        // gives "pill.rare" and "Upgrades/RarityName_Rare".
        var rarity = _currentUnit.GetRarity() ?? UnitRarity.Common;
        _rarity.Style($"pill.{rarity}".ToLowerInvariant());
        _rarityText.Say($"Upgrades/RarityName_{rarity}");
        _rarityFrame.Show(rarity);
    }

    public void RefreshEvolveCosts()
    {
        // Whoever shows itself again asks again.
        if (_currentUnit == null || IsHidden()) return;
        // Hands back the old widgets before the list is cleared, as the list is what remembers
        // them here. Without this, costs of the hero shown before would stay beside the new ones.
        foreach (var shown in _shownCosts) WidgetPool.ReturnTrackedInstance(shown);
        _shownCosts.Clear();
        var isPending = _currentUnit.IsPendingEvolveOrAscent();
        // A hero that is not unlocked gets null here, so no cost widgets are added for it below.
        var costs = _currentUnit.GetLockedType() == UnitLockedType.Unlocked ? _currentUnit.GetUnitProgressionChangeCosts() : null;
        // A pending step counts even without costs. With nothing pending and an empty or missing
        // list, there is no next step. This is set before ShowNextAction is called.
        _hasNextStep = isPending || costs is { Count: > 0 };
        ShowNextAction();
        _evolveButton.SceneObject.SetActive(isPending);
        _evolveReady.UpdateState();
        _nextStepWords.SetActive(!isPending);
        var nextRarity = _player.UnitProgression.GetRarityForProgressionIndex(_currentUnit.GetNextProgressionLevel(), _currentUnit.Id);
        var isAscension = LevelGains.IsAscent(_currentUnit, _player);
        if (isPending) KalnLocalization.Ui.HeroEvolveScreen_AscendHeroButton(_evolveButtonText, _currentUnit.Id, isAscension);
        else if (isAscension) _nextStep.Say("UI/HeroDetailsScreen_NextRarity", ("RARITY", $"Upgrades/RarityName_{nextRarity}"));
        else _nextStep.Say("UI/HeroDetailsScreen_NextStar");
        foreach (var cost in costs ?? [])
        {
            // Owning exactly the price is enough for green: 50 of 50 is green, 49 of 50 is red.
            // GetOwned chooses the right count for legendary event shards.
            var owned = GetOwned(_currentUnit, cost, _player);
            var widget = _evolveCostWidgets.Add();
            widget.Show(
                cost.Category, cost.Id!, owned, new() { SecondAmount = cost.Amount, AmountColor = Theme.Color(owned >= cost.Amount ? "green+25" : "enemy+35") },
                () => ShowWhereToFindResourcePopup(cost.Category, cost.Id!));
            _shownCosts.Add(widget);
        }
        ShowNextStepGains(isPending);
    }

    public void ShowStarsAndLaurels(IUnitModel unit) => _starsAndLaurels.Show(unit.GetCurrentStarLevel());
    public void RefreshLaurels() => ShowStarsAndLaurels(_currentUnit);

    public void HandleOnEvolveTapped()
    {
        OnCloseXpBooks();
        // The page is not refreshed here but in HandleOnUnitEvolved, which is handed over as the
        // callback.
        ViewCommandExecutor.ShowEvolveUnitScreenIfNecessary(_currentUnit, allowUndo: true, HandleOnUnitEvolved);
    }

    public void HandleOnUnitEvolved()
    {
        Refresh();
        ViewCommandExecutor.ShowElderShopUnlockedPopupIfNecessary();
    }

    public void ShowWhereToFindResourcePopup(ResourceCategory resourceCategory, string resourceId)
    {
        OnCloseXpBooks();
        // Closing the popup refreshes the costs, so amounts that changed in the meantime are shown
        // anew.
        ViewCommandExecutor.ShowWhereToFindResourcePopup(_currentUnit, resourceCategory, resourceId, onClose: RefreshEvolveCosts);
    }

    /// <param name="worldPosition">None for the middle of the page.</param>
    public void ShowComingSoonFlyout(Vector3? worldPosition = null) => FlyoutManager.ShowGenericMessage(KalnLocalization.Flyouts.ComingSoon, worldPosition ?? Transform.Position);

    /// <summary>An event's shards count for its hero only; others have kept theirs.</summary>
    internal static int GetOwned(IUnitModel unit, ResourceAmount cost, UserProgression player) =>
        cost is { Category: ResourceCategory.Global, Id: nameof(ResourceType.legendaryEventShards) } && !player.LegendaryEventProgression.IsUnlockableUnit(unit.Id)
            ? player.resourceProgression.GetResourceAmount(ResourceCategory.LegendaryEventShardsInternal, unit.Id)
            : player.resourceProgression.GetResourceAmount(cost.Category, cost.Id!);

    /// <summary>Beside each number what a tap on the button adds to it.</summary>
    private void ShowNextStepGains(bool isReady)
    {
        // The zeros in the other case matter too, as they replace gains left from a hero or state
        // shown earlier.
        if (isReady)
        {
            // The gain is the next level's value less the present one: Health of 500 now and 560
            // next shows 60.
            var (now, next) = (_currentUnit.GetStats(), _currentUnit.GetNextProgressionLevelStats());
            _stats.ShowDifferences(next.Health - now.Health, next.Damage - now.Damage, next.FixedArmor - now.FixedArmor, ofStar: true);
        }
        else _stats.ShowDifferences(0, 0, 0);
        // The power difference is emptied in both cases, so none from an earlier display stays
        // beside the star's gains.
        _powerDifference.Text = "";
    }

    private void BuildEvolve()
    {
        var row = Row(Body, 14, "line");
        _evolveArea = row.RectTransform;
        row.Padding = new(20, 14, 12, 12);
        // The words and the button both grow to fill the row. A refresh shows one and hides the
        // other, so they take turns in the same space before the costs.
        var words = Stack(row, 2).Grow();
        (_nextStepWords, _nextStep) = (words.SceneObject, Text("", "heading", words));
        Text("UI/HeroDetailsScreen_NextStep_Note", "caption", words);
        _evolveButton = Act("UI/HeroDetailsScreen_PromoteHeroButton", "button.primary", row, HandleOnEvolveTapped, "star").Grow().Breathe(0.012f);
        _evolveButton.SceneObject.Add<Irrevocable>();
        // Takes the first Localize below the button, inactive ones included, so the button must
        // have been made with a text. RefreshEvolveCosts writes the hero's own wording into it.
        _evolveButtonText = _evolveButton.GetInChildren<Localize>(inactive: true)[0];
        // The function reads _currentUnit whenever it is asked, so it follows a change of hero.
        // Before a hero is set it answers None.
        _evolveReady = ImprovementWidget.SetUp(_evolveButton, () => _currentUnit == null ? ImprovementState.None : _player.ImprovementCalculator.GetForUnitEvolve(_currentUnit.Id), showNumber: false);
        // _wayInfo is not made here, so it must exist before BuildEvolve runs.
        ImprovementWidget.SetUp(_wayInfo, _player.ImprovementCalculator.GetForNotSeenUnitResetToken, showNumber: false);
        _evolveCostWidgets = new(this, Row(row, 12), CostSize, CostSize);
    }

    private void HandleOnRarityTapped() => TooltipManager.ShowTitleDescription(_rarity.SceneObject, ArrowPosition.Up, KalnLocalization.Tooltips.HeroDetails_Rarity);

    private void HandleOnStarsTapped()
    {
        // A hero still to come gets a short message in the middle of the page instead of the
        // progression popup.
        if (_currentUnit.GetLockedType() == UnitLockedType.ComingSoon) ShowComingSoonFlyout();
        else ViewCommandExecutor.ShowHeroProgressionInfoPopup(_currentUnit);
    }
}
