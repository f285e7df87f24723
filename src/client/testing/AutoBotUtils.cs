using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>Actions of the automatic players, and what they need to know about the screens.</summary>
public static class AutoBotUtils
{
    internal const string Moment = "a moment";
    private const int FramesToSettle = 15, Gems = 100_000;
    private const float Edge = 0.25f;

    /// <summary>Taps a place of the screen once.</summary>
    public static void ClickAt(float x, float y)
    {
        Devices.Simulate(new Finger(0, new(x, y), TouchPhase.Began));
        Devices.Simulate(new Finger(0, new(x, y), TouchPhase.Ended));
    }

    /// <summary>Taps anywhere but near the edges, for pages that continue with any tap.</summary>
    public static void TapScreen() => ClickAt(Rng.Range(Edge, 1 - Edge) * Display.Size.X, Rng.Range(Edge, 1 - Edge) * Display.Size.Y);

    /// <summary>Takes the first hero that is offered in the middle of a battle. The computer leaves this choice to the player.</summary>
    public static void TakeFirstOffer() =>
        Globals.Get().menuSystems.BattleMenus.unitDraftingHud?.Try(static hud => hud.GetInChildren<DraftingUnitWidget>().FirstOrDefault()?.HandleButtonClick());

    public static void PressBack()
    {
        Devices.Simulate(Key.Escape, true);
        Devices.Simulate(Key.Escape, false);
    }

    public static AutoBotWait Pause(float seconds)
    {
        var end = Clock.Frame + seconds / AutoBot.Frame;
        return new(Moment, () => Clock.Frame >= end);
    }

    /// <summary>Closes a popup that lies over all pages and waits for an answer.</summary>
    /// <returns>Whether there was one.</returns>
    public static bool DismissPopup(MenuSystems menus) =>
        Answer(menus.termsOfService, static it => it.OnAgreeButton()) || Answer(menus.messagePopup, static it => it.OnOk()) || Answer(menus.genericMessagePopup, static it =>
        {
            it.HandleOnButton2Tapped();
            if (!it.IsHidden()) it.AnimateHide();
        }) || Answer(menus.outOfStaminaPopup, it =>
        {
            var resources = menus.Player.resourceProgression;
            if (Globals.Get().gameServices.IsBelieved && !resources.HasResourceAmount(ResourceType.gems, Gems)) resources.Cheat_UpdateResourceAmount(ResourceType.gems, Gems);
            it.OnPurchaseButtonClicked();
            // The popup is still open if no more energy can be bought today.
            if (!it.IsHidden()) it.HandleOnCloseTapped();
        }) || Answer(menus.liveEventInterstitialPopup, static it => it.HandleOnCloseTapped());

    private static bool Answer<T>(IMenu<T> menu, Action<T> answer) where T : Screen
    {
        if (!IsScreenOpened(menu)) return false;
        answer(menu.Get()!);
        return true;
    }

    /// <summary>Whether a screen is open. It is not created by this call.</summary>
    public static bool IsScreenOpened<T>(this IMenu<T> menu) where T : Screen
    {
        var isOpened = false;
        menu.Try(screen => isOpened = menu.GetScreenStatus() == ScreenStatus.Enabled && screen.SceneObject.ActiveSelf && screen.Get<Canvas>() is { Enabled: true });
        return isOpened;
    }

    /// <summary>Returns a condition for a screen that is open and has stopped moving. The first frames do not count, as the screen may still be closing from before.</summary>
    public static AutoBotWait WaitForScreenOpened<T>(IMenu<T> menu) where T : Screen
    {
        var (begin, end) = (Clock.Frame + FramesToSettle, int.MaxValue);
        return new($"the page {typeof(T).Name}", () =>
        {
            if (end == int.MaxValue && Clock.Frame >= begin && IsScreenOpened(menu)) end = Clock.Frame + 1 + FramesToSettle;
            return Clock.Frame >= end;
        });
    }

    public static bool HasActiveEventWithType<T>() where T : LiveEventProgressionDataModule =>
        Globals.Get().userProgression.LiveEventsProgression.GetAllCurrentlyActiveLiveEvents().Exists(it => it.HasComponent<T>());
}
