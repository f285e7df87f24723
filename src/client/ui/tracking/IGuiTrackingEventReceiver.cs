namespace KalnClient;

/// <summary>What has happened to a part of the interface.</summary>
public enum ActionTypeId { GuiIsShown = 0, GuiIsInteractedWith = 1, GuiIsLeft = 2 }

public enum ButtonGuiElementId { Close = 0, Ok = 1, Continue = 2, Retry = 3 }
public enum UnitInfoBarGuiElementId { Hud = 0, Icon = 1 }

/// <summary>Receives what the player sees and taps.</summary>
public interface IGuiTrackingEventReceiver
{
    void OnButtonInteraction(GuiId guiId, ButtonGuiElementId buttonGuiElementId, ActionTypeId actionTypeId);
    void OnGenericGuiInteraction(GuiId guiId, string? elementId, ActionTypeId actionTypeId);
}
