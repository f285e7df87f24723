using System.Diagnostics;
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>For those who wait until the player has seen or tapped something.</summary>
    public GuiTrackingEventBroadcaster GuiTrackingEventBroadcaster { get; } = new();
    public GuiTracking GuiTracking => field ??= new(new GuiTrackingSenderComposite(new CrashlyticsBreadcrumbSender(), GuiTrackingEventBroadcaster, new AnalyticsSender(() => Tracking)));

    /// <summary>From now on every tap is told, by the name of its button, or the hero whose card it is, and the screen on which that stands.</summary>
    internal void TrackTaps()
    {
        GuiTracking.Enable();
        Button.AnyClicked.Add(button =>
        {
            // What lies over a battle is no page.
            if ((button.GetInParents<Screen>() ?? button.GetInParents<IWidgetOwner>()) is { } place)
                GuiTracking.HandleInteractedWithGenericGuiElement(place.GuiId, button.Get<HeroWidget>() is { } card ? card.UnitModel?.Id : button.SceneObject.Name);
        });
        World.Current.FrameEnded += GuiTracking.FinishFrame;
    }
}

/// <summary>Takes what is used of the interface.</summary>
public interface IGuiTracking
{
    void HandleInteractedWithGenericGuiElement(GuiId guiId, string? elementId);

    /// <inheritdoc cref="HandleInteractedWithGenericGuiElement(GuiId, string)"/>
    void HandleInteractedWithGenericGuiElement<T>(GuiId guiId, T elementId) where T : notnull;
}

/// <summary>Gets each of the player's steps through the interface.</summary>
public interface IGuiTrackingSender
{
    void TrackButtonInteraction(GuiId guiId, ButtonGuiElementId buttonGuiElementId, ActionTypeId actionTypeId);
    void TrackGenericGuiInteraction(GuiId guiId, string? elementId, ActionTypeId actionTypeId);
}

/// <summary>
/// Follows which part of the interface the player is in. What was tapped in a frame goes along with what that opened or closed. Nothing is told before
/// <see cref="Enable"/>.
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

    /// <param name="elementId">Which of its kinds, where it has several.</param>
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

    /// <summary>At the end of each frame.</summary>
    public void FinishFrame() => _currentElement = null;
}

/// <summary>Passes everything on to each of its members, in their order.</summary>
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

/// <summary>Tells whoever has subscribed.</summary>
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

/// <summary>Gets the player's steps as numbers, for those who count them without knowing the game.</summary>
public interface IRawGuiTrackingSender
{
    void TrackGuiInteraction(long guiId, long guiElementId, int actionTypeId);
}

/// <summary>For scenes that are only looked at.</summary>
public sealed class EmptyRawGuiTrackingSender : IRawGuiTrackingSender
{
    public void TrackGuiInteraction(long guiId, long guiElementId, int actionTypeId) { }
}

/// <summary>Makes numbers of the names, so that they stay the same when others come in between.</summary>
public sealed class GuiTrackingSender(IRawGuiTrackingSender sender) : IGuiTrackingSender
{
    private const long NoElement = 0;

    public void TrackButtonInteraction(GuiId guiId, ButtonGuiElementId buttonGuiElementId, ActionTypeId actionTypeId) => TrackGenericGuiInteraction(guiId, $"{buttonGuiElementId}", actionTypeId);

    public void TrackGenericGuiInteraction(GuiId guiId, string? elementId, ActionTypeId actionTypeId) => sender.TrackGuiInteraction(
        TrackingHash.GetHashForTracking($"{guiId}"), string.IsNullOrEmpty(elementId) ? NoElement : TrackingHash.GetHashForTracking(elementId), (int)actionTypeId);
}

/// <summary>Tells the server which screens are used. What lies on them has no numbers there.</summary>
public sealed class AnalyticsSender(Func<ITracking?> getTracking) : IGuiTrackingSender
{
    private const int Screen = 0;

    public void TrackButtonInteraction(GuiId guiId, ButtonGuiElementId buttonGuiElementId, ActionTypeId actionTypeId) => getTracking()?.GuiInteraction(guiId, buttonGuiElementId, NumberOf(actionTypeId));

    public void TrackGenericGuiInteraction(GuiId guiId, string? elementId, ActionTypeId actionTypeId)
    {
        if (actionTypeId != ActionTypeId.GuiIsInteractedWith) getTracking()?.GuiInteraction(guiId, Screen, NumberOf(actionTypeId));
    }

    /// <summary>The server counts them in another order.</summary>
    private static TrackingActionTypeId NumberOf(ActionTypeId actionTypeId) => actionTypeId switch
    {
        ActionTypeId.GuiIsShown => TrackingActionTypeId.GuiIsShown, ActionTypeId.GuiIsLeft => TrackingActionTypeId.GuiIsLeft, _ => TrackingActionTypeId.GuiIsInteractedWith,
    };
}

public static class ITrackingExtensions
{
    public static void GuiInteraction(this ITracking tracking, GuiId guiId, int guiElementId, TrackingActionTypeId actionType) =>
        tracking.GuiInteraction((int)guiId, guiElementId, (int)actionType);

    /// <param name="guiElementId">Each screen names its own.</param>
    public static void GuiInteraction<T>(this ITracking tracking, GuiId guiId, T guiElementId, TrackingActionTypeId actionType) where T : struct, System.Enum =>
        tracking.GuiInteraction(guiId, Convert.ToInt32(guiElementId), actionType);
}

/// <summary>Lets a report of a crash tell where the player was, and what was tapped last.</summary>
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
