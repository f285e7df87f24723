namespace KalnClient;

/// <summary>Opens tooltips beside what they explain; each closes those that are open.</summary>
public partial interface ITooltipManager
{
    void HideCurrentTooltips(bool invokeOnTooltipsClosedOnceCallbacks);
    bool IsAnyTooltipOpen();
}
