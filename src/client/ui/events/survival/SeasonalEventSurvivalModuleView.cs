using Engine;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Survival on the page of the seasonal event.</summary>
public sealed class SeasonalEventSurvivalModuleView : Behaviour
{
    /// <param name="parent">A stack.</param>
    public static SeasonalEventSurvivalModuleView Create(EngineObject parent, MenuSystems menus) => Stack(parent).SceneObject.Add<SeasonalEventSurvivalModuleView>();

    /// <summary>Whenever the page shows the player's state. Hides itself where the event has no such battle, or is over.</summary>
    public void Show() => SceneObject.SetActive(false);
}
