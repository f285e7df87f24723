/*
 * Shows the current unit's statistics and power, read anew at each refresh. Build must create
 * _growth before BuildStats, which puts the statistics widget there, while BuildHeader makes the
 * power labels.
 */
using Engine;
using KalnMeta;

namespace KalnClient;

// A hero's statistics
public sealed partial class KalnHeroDetailsScreen
{
    private UnitStatsWidget _stats = null!;
    private TextLabel _power = null!, _powerDifference = null!;
    /// <summary>
    /// Fill adds to one of these, chosen by locked, then machine, and to none for a unit that is
    /// coming soon.
    /// </summary>
    private WidgetList<UnitTraitsWidget> _traits = null!, _traitsOfLocked = null!, _traitsOfMachine = null!;

    public void RefreshStats() => _stats.Show(_currentUnit.GetStats(), _currentUnit.GetProperties().Traits ?? []);
    public void RefreshPower() => _power.Text = Numbers.Write(_currentUnit.GetPower());
    public void ResetStatAnimations() => _stats.ResetAnimations();

    /// <summary>Highlights the statistics that have grown.</summary>
    public void AnimateStats(UnitStats changedStats)
    {
        _stats.Animate(changedStats);
        _power.Pop(0, 1.25f);
    }

    private void BuildStats()
    {
        _stats = UnitStatsWidget.Create(_growth);
        // Reads _currentUnit when called, so it follows a turn to another hero. Of three items,
        // one not found and one with chance 0, it counts 1.
        _stats.CountItems = chanceOf => _currentUnit.GetItems().Count(item => _player.itemProgression.GetItem(item.ItemId) is { } worn && chanceOf(worn.Stats()) != 0);
        _traits = new(this, _stats.Facts);
    }

    private void HandleOnPowerTapped() => TooltipManager.ShowTitleDescription(_power.SceneObject, ArrowPosition.Up, KalnLocalization.Tooltips.HeroDetails_Power);
}
