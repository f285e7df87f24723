/*
 * Feeds a GuiTracking with screens and a tap and checks what reaches a recording sender, and in
 * which order.
 */
using KalnMeta;

namespace KalnClient.Tests;

public class GuiTrackingTests
{
    [Fact]
    public void WhatWasTappedGoesAlongWithWhatItOpensInTheSameFrame()
    {
        Raw sent = new();
        GuiTracking tracking = new(new GuiTrackingSender(sent));
        tracking.HandleShowingGui(GuiId.Home);
        tracking.Enable();
        tracking.HandleInteractedWithGenericGuiElement(GuiId.Shop, "Buy");
        tracking.HandleShowingGui(GuiId.ConfirmPurchasePopup);
        tracking.FinishFrame();
        tracking.HandleClosingGui(GuiId.ConfirmPurchasePopup);
        var (shop, popup, buy) = (TrackingHash.GetHashForTracking("Shop"), TrackingHash.GetHashForTracking("ConfirmPurchasePopup"), TrackingHash.GetHashForTracking("Buy"));
        // Home was shown before Enable and leaves no step. The tap gives (shop, buy, 1), the popup
        // of that frame carries buy too, and the close after FinishFrame has element 0.
        Assert.Equal([(shop, buy, 1), (popup, buy, 0), (popup, 0, 2)], sent.Steps);
    }

    private sealed class Raw : IRawGuiTrackingSender
    {
        public readonly List<(long, long, int)> Steps = [];
        public void TrackGuiInteraction(long guiId, long guiElementId, int actionTypeId) => Steps.Add((guiId, guiElementId, actionTypeId));
    }
}
