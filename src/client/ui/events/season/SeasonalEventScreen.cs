using Engine.Views;
using KalnMeta;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<SeasonalEventScreen> seasonalEventScreen => field ??= Create<SeasonalEventScreen>();
}

/// <summary>The event of a season: missions and survival battles give points, and points give what its chests cost.</summary>
[Route(ScreenType.SeasonalEvent)]
public sealed class SeasonalEventScreen : AHeroEventScreen
{
    private SeasonalEventSurvivalModuleView _survival = null!;

    private ISeasonalEventProgression Event => Player.SeasonalEventProgression;

    protected override float HeightAboveList => 0;

    protected override void BuildWords() { }
    protected override void BuildAboveList() { }
    protected override void BuildList() => _survival = SeasonalEventSurvivalModuleView.Create(List, Menus);

    protected override void Fill()
    {
        if (!Event.GetVisibleLiveEvent(out var liveEvent, out var module)) return;
        ShowEvent(liveEvent, module.promotedUnitId);
        Name.Say($"SeasonalEvents/name_{Event.GetEventTheme()}");
        _survival.Show();
    }
}
