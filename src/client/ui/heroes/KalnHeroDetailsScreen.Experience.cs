using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

// The level and what raises it
public sealed partial class KalnHeroDetailsScreen
{
    private AnimatedUnitXpProgressBar _xpProgressBar = null!;

    public void ShowXp(IUnitModel? unit)
    {
        if (unit != null) _xpProgressBar.ShowWithoutAnimation(unit.GetXp(), isHeroDetailsScreen: true);
    }

    public void RefreshXp() => ShowXp(_currentUnit);

    private void BuildXp()
    {
        var row = Row(Body, 18);
        _xpProgressBar = AnimatedUnitXpProgressBar.CreateWide(row);
        _xpProgressBar.Tap(HandleOnXPBarTapped);
    }

    private void HandleOnXPBarTapped() => TooltipManager.ShowTitleDescription(_xpProgressBar.SceneObject, ArrowPosition.Down, KalnLocalization.Tooltips.HeroDetails_XpBar);
}
