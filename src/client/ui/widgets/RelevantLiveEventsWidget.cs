#nullable disable annotations
using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The live events that make a game mode worth more now. Hidden when there are none.</summary>
public sealed partial class RelevantLiveEventsWidget : Behaviour
{
    public enum Context { BattleScreen = 0, GameModeScreen = 1 }

    private const float BadgeSize = 84;

    internal RectTransform PreviewWidgetsContainer;
    private ILiveEventsProgression _liveEventsProgression;

    public void Init(
        GuiId guiId, IWidgetPool widgetPool, ILiveEventsProgression liveEventsProgression, IHeroReleaseEventProgression heroReleaseEventProgression,
        IBattlePassProgression battlePassProgression, IFeatureUnlocker featureUnlocker) => _liveEventsProgression = liveEventsProgression;

    public void Show(GameMode gameMode, bool interactive, Context context)
    {
        Clear();
        foreach (var liveEvent in _liveEventsProgression?.GetAllCurrentlyActiveLiveEvents() ?? [])
        {
            if (liveEvent.components?.Exists(module => module is IGameModeRestrictions restrictions && restrictions.IsGameModeAllowed(gameMode)) != true) continue;
            var badge = Shape.New<Image>("LiveEvent", "icon", PreviewWidgetsContainer).Size(BadgeSize, BadgeSize);
            badge.Sprite = IconArt.Get("item", liveEvent.liveEventConfigId.GetStringValue() ?? "");
        }
        SceneObject.SetActive(PreviewWidgetsContainer.ChildCount > 0);
    }

    public void Hide()
    {
        Clear();
        SceneObject.SetActive(false);
    }

    /// <summary>A strip that takes place only while it shows something.</summary>
    public static RelevantLiveEventsWidget Create(EngineObject parent, float width)
    {
        var strip = Shape.New<HorizontalLayout>("LiveEvents", "", parent).Size(width, BadgeSize);
        (strip.Spacing, strip.ChildAlignment) = (16, Align.MiddleCenter);
        var it = strip.SceneObject.Add<RelevantLiveEventsWidget>();
        it.PreviewWidgetsContainer = strip.RectTransform;
        return it;
    }

    private void Clear()
    {
        foreach (var badge in PreviewWidgetsContainer) EngineObject.DestroyNow(badge.SceneObject);
    }
}
