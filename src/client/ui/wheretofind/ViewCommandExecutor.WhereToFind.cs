using KalnMeta;

namespace KalnClient;

public sealed partial class ViewCommandExecutor
{
    public void ShowWhereToFindResourcePopup(
        ShowWhereToFindPopupCommand.WhereToFindOrigin origin, ResourceCategory resourceCategory, string resourceId, Action? hideParent, Action? onBackButton, Action? onClose,
        bool closeAllPopups, bool animateShow)
    {
        if (closeAllPopups) menus.BackButtonManager?.TryToCloseAllPopupsByPressingBackButtonForAll();
        menus.whereToFindResource.Get()!.Show(origin, resourceCategory, resourceId, hideParent, onBackButton, onClose, animateShow);
    }
}
