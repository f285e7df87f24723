using System.Diagnostics;
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>Informs tutorials and others that wait until the player has seen or tapped something.</summary>
    public GuiTrackingEventBroadcaster GuiTrackingEventBroadcaster { get; } = new();
    public GuiTracking GuiTracking => field ??= new(new GuiTrackingSenderComposite(new CrashlyticsBreadcrumbSender(), GuiTrackingEventBroadcaster, new AnalyticsSender(() => Tracking)));

    /// <summary>Tracks every tap from now on, with the name of the button or the id of the tapped hero, and the screen.</summary>
    internal void TrackTaps()
    {
        GuiTracking.Enable();
        Button.AnyClicked.Add(button =>
        {
            // Buttons above a battle belong to no screen, but to another owner of widgets.
            if ((button.GetInParents<Screen>() ?? button.GetInParents<IWidgetOwner>()) is { } place)
                GuiTracking.HandleInteractedWithGenericGuiElement(place.GuiId, button.Get<HeroWidget>() is { } card ? card.UnitModel?.Id : button.SceneObject.Name);
        });
        World.Current.FrameEnded += GuiTracking.FinishFrame;
    }
}

/// <summary>Receives what the player does in the interface.</summary>
public interface IGuiTracking
{
    void HandleInteractedWithGenericGuiElement(GuiId guiId, string? elementId);

    /// <inheritdoc cref="HandleInteractedWithGenericGuiElement(GuiId, string)"/>
    void HandleInteractedWithGenericGuiElement<T>(GuiId guiId, T elementId) where T : notnull;
}

/// <summary>Sends the player's actions to a receiver.</summary>
public interface IGuiTrackingSender
{
    void TrackButtonInteraction(GuiId guiId, ButtonGuiElementId buttonGuiElementId, ActionTypeId actionTypeId);
    void TrackGenericGuiInteraction(GuiId guiId, string? elementId, ActionTypeId actionTypeId);
}

/// <summary>
/// Tracks the open parts of the interface. The element that was tapped in a frame is sent together with what was opened or closed by that. Nothing is sent before <see cref="Enable"/>.
/// </summary>
public sealed class GuiTracking(IGuiTrackingSender sender) : IGuiTracking
{
    private readonly List<GuiId> _lastClosedUI = [];
    private readonly Stopwatch _stopwatch = new();
    private GuiId _lastOpenedUI = GuiId.Unknown;
    private string? _currentElement;

    public bool IsEnabled { get; private set; }

    public void Enable() => IsEnabled = true;
    public void Disable() => IsEnabled = false;

    public void HandleInteractedWithGenericGuiElement<T>(GuiId guiId, T elementId) where T : notnull => HandleInteractedWithGenericGuiElement(guiId, elementId.ToString());

    public void HandleInteractedWithGenericGuiElement(GuiId guiId, string? elementId)
    {
        if (!IsEnabled) return;
        _currentElement = elementId;
        sender.TrackGenericGuiInteraction(guiId, elementId, ActionTypeId.GuiIsInteractedWith);
    }

    public void HandleClosingGui(GuiId guiId)
    {
        if (!IsEnabled) return;
        if (_lastClosedUI.Count == 0) _stopwatch.Restart();
        _lastClosedUI.Add(guiId);
        sender.TrackGenericGuiInteraction(guiId, _currentElement, ActionTypeId.GuiIsLeft);
    }

    /// <param name="elementId">The name of the part, when there are several with the same id.</param>
    public void HandleShowingGui(GuiId guiId, string? elementId = null)
    {
        if (!IsEnabled) return;
        var from = _lastClosedUI.Count > 0 ? _lastClosedUI[0] : _lastOpenedUI;
        _lastClosedUI.Clear();
        _lastOpenedUI = guiId;
        _stopwatch.Stop();
        QMLogger.LogDebug($"ui tracking from {from} to {guiId} in {_stopwatch.ElapsedMilliseconds} ms");
        sender.TrackGenericGuiInteraction(guiId, elementId ?? _currentElement, ActionTypeId.GuiIsShown);
    }

    /// <summary>Has to be called at the end of each frame.</summary>
    public void FinishFrame() => _currentElement = null;
}

/// <summary>Passes all actions on to several senders, in their order.</summary>
public sealed class GuiTrackingSenderComposite(params IReadOnlyList<IGuiTrackingSender> senders) : IGuiTrackingSender
{
    public void TrackButtonInteraction(GuiId guiId, ButtonGuiElementId buttonGuiElementId, ActionTypeId actionTypeId)
    {
        foreach (var sender in senders) sender.TrackButtonInteraction(guiId, buttonGuiElementId, actionTypeId);
    }

    public void TrackGenericGuiInteraction(GuiId guiId, string? elementId, ActionTypeId actionTypeId)
    {
        foreach (var sender in senders) sender.TrackGenericGuiInteraction(guiId, elementId, actionTypeId);
    }
}

/// <summary>Passes all actions on to its subscribers.</summary>
public sealed class GuiTrackingEventBroadcaster : IGuiTrackingSender
{
    private readonly OrderedDictionary<IGuiTrackingEventReceiver, bool> _receivers = [];

    public void Subscribe(IGuiTrackingEventReceiver receiver) => _receivers.TryAdd(receiver, true);

    public void TrackButtonInteraction(GuiId guiId, ButtonGuiElementId buttonGuiElementId, ActionTypeId actionTypeId)
    {
        foreach (var receiver in _receivers.Keys.ToArray()) receiver.OnButtonInteraction(guiId, buttonGuiElementId, actionTypeId);
    }

    public void TrackGenericGuiInteraction(GuiId guiId, string? elementId, ActionTypeId actionTypeId)
    {
        foreach (var receiver in _receivers.Keys.ToArray()) receiver.OnGenericGuiInteraction(guiId, elementId, actionTypeId);
    }
}

/// <summary>Receives the player's actions as numbers, for services that don't know the names.</summary>
public interface IRawGuiTrackingSender
{
    void TrackGuiInteraction(long guiId, long guiElementId, int actionTypeId);
}

/// <summary>Ignores all actions, for scenes that are not tracked.</summary>
public sealed class EmptyRawGuiTrackingSender : IRawGuiTrackingSender
{
    public void TrackGuiInteraction(long guiId, long guiElementId, int actionTypeId) { }
}

/// <summary>Converts names to numbers, which stay the same when further names are added.</summary>
public sealed class GuiTrackingSender(IRawGuiTrackingSender sender) : IGuiTrackingSender
{
    private const long NoElement = 0;

    public void TrackButtonInteraction(GuiId guiId, ButtonGuiElementId buttonGuiElementId, ActionTypeId actionTypeId) => TrackGenericGuiInteraction(guiId, $"{buttonGuiElementId}", actionTypeId);

    public void TrackGenericGuiInteraction(GuiId guiId, string? elementId, ActionTypeId actionTypeId) => sender.TrackGuiInteraction(
        TrackingHash.GetHashForTracking($"{guiId}"), string.IsNullOrEmpty(elementId) ? NoElement : TrackingHash.GetHashForTracking(elementId), (int)actionTypeId);
}

/// <summary>Tells the server which screens are used. The elements on them are left out, as the server has no numbers for them.</summary>
public sealed class AnalyticsSender(Func<ITracking?> getTracking) : IGuiTrackingSender
{
    private const int Screen = 0;

    public void TrackButtonInteraction(GuiId guiId, ButtonGuiElementId buttonGuiElementId, ActionTypeId actionTypeId) => getTracking()?.GuiInteraction(guiId, buttonGuiElementId, NumberOf(actionTypeId));

    public void TrackGenericGuiInteraction(GuiId guiId, string? elementId, ActionTypeId actionTypeId)
    {
        if (actionTypeId != ActionTypeId.GuiIsInteractedWith) getTracking()?.GuiInteraction(guiId, Screen, NumberOf(actionTypeId));
    }

    /// <summary>The server uses other numbers for the actions.</summary>
    private static TrackingActionTypeId NumberOf(ActionTypeId actionTypeId) => actionTypeId switch
    {
        ActionTypeId.GuiIsShown => TrackingActionTypeId.GuiIsShown, ActionTypeId.GuiIsLeft => TrackingActionTypeId.GuiIsLeft, _ => TrackingActionTypeId.GuiIsInteractedWith,
    };
}

public static class ITrackingExtensions
{
    public static void GuiInteraction(this ITracking tracking, GuiId guiId, int guiElementId, TrackingActionTypeId actionType) =>
        tracking.GuiInteraction((int)guiId, guiElementId, (int)actionType);

    /// <param name="guiElementId">The element's id, as the screen defines it.</param>
    public static void GuiInteraction<T>(this ITracking tracking, GuiId guiId, T guiElementId, TrackingActionTypeId actionType) where T : struct, System.Enum =>
        tracking.GuiInteraction(guiId, Convert.ToInt32(guiElementId), actionType);
}

/// <summary>Adds the player's actions to reports of crashes.</summary>
public sealed class CrashlyticsBreadcrumbSender : IGuiTrackingSender
{
    public void TrackButtonInteraction(GuiId guiId, ButtonGuiElementId buttonGuiElementId, ActionTypeId actionTypeId) =>
        KalnViewLogger.AddBreadcrumb(LogTopic.UI, "{0} (GuiId: {1} ButtonId: {2})", actionTypeId, guiId, buttonGuiElementId);

    public void TrackGenericGuiInteraction(GuiId guiId, string? elementId, ActionTypeId actionTypeId)
    {
        if (string.IsNullOrEmpty(elementId)) KalnViewLogger.AddBreadcrumb(LogTopic.UI, "{0} (GuiId: {1})", actionTypeId, guiId);
        else KalnViewLogger.AddBreadcrumb(LogTopic.UI, "{0} (GuiId: {1} ElementId: {2})", actionTypeId, guiId, elementId);
    }
}
