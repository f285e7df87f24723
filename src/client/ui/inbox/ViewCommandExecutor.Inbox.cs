using KalnMeta;

namespace KalnClient;

public partial interface IViewCommandExecutor
{
    /// <summary>Claims the rewards of all letters.</summary>
    void ClaimAllInboxItems();
}

// Letters. The progression grants each reward only once, however often it is claimed.
public sealed partial class ViewCommandExecutor
{
    private bool _hasFocus = true;

    private IInboxProgression Inbox => menus.Player.InboxProgression;

    public void ClaimInboxItem(InboxItemGUID itemGUID) => ShowPresents(Inbox.ClaimInboxItem(itemGUID), GenericRewardStyle.Normal);

    public void ClaimAllInboxItems() =>
        ShowPresents([.. Inbox.GetUserInboxItems().Where(item => item is IRewardedInboxItem { claimed: false }).ToList().SelectMany(item => Inbox.ClaimInboxItem(item.id) ?? [])], GenericRewardStyle.ShowSummaryOnly);

    public void ReadInboxItem(InboxItemGUID itemGUID) => Inbox.ReadInboxItem(itemGUID);
    public void DeleteInboxItem(InboxItemGUID itemGUID) => Inbox.DeleteInboxItem(itemGUID);

    public void DeleteAllReadInboxItems() => ShowGenericMessagePopup(
        KalnLocalization.Ui.Inbox_delete_all_confirmation_title, KalnLocalization.Ui.Inbox_delete_all_confirmation_body, KalnLocalization.Ui.Inbox_delete_all_confirmation_warning,
        GenericMessagePopup.ButtonConfig.TappableTurquoiseButton(null, KalnLocalization.Ui.Inbox_delete_all_confirmation_cancel, CloseGenericMessagePopup),
        GenericMessagePopup.ButtonConfig.TappableRedButton(null, KalnLocalization.Ui.Inbox_delete_all_confirmation_ok, () =>
        {
            Inbox.DeleteAllReadInboxItems();
            CloseGenericMessagePopup();
        }),
        null, null, null, null, showCloseButtons: true, usePlainTextComponent: false, canCloseSelf: true);

    /// <summary>After a return to the game, rewards from a web page may have arrived.</summary>
    public void HandleApplicationFocusChanged(bool hasFocus)
    {
        _hasFocus = hasFocus;
        if (hasFocus) TryShowLoyaltyRewardNotificationIfNeeded(() => { });
    }

    /// <summary>
    /// Tells once that there are rewards of the loyalty programme or purchases from the web shop. They are handed out on the home screen and in the shop, so that the player is sent to the one that is not open.
    /// </summary>
    public bool TryShowLoyaltyRewardNotificationIfNeeded(Action onDone)
    {
        // During a battle or another popup the message waits.
        if (!_hasFocus || RunningBattle.IsBattleActive) return false;
        var isBought = Inbox.HasUnseenWebPurchasesInInbox();
        var isNew = isBought || Inbox.HasUnseenLoyaltyProgramMilestoneRewardsInInbox();
        if (!isNew || Loader.IsLoading() || IsShown(menus.messagePopup) || IsShown(menus.genericMessagePopup) || IsShown(menus.genericSpinner) || IsShown(menus.chestScreen)) return false;
        Inbox.SetAllLoyaltyProgramMilestoneRewardsSeen();
        Inbox.SetAllWebStorePurchasesSeen();
        ShowSimpleMessagePopup((isBought ? "UI/WebStoreProductPurchased_" : "UI/PendingRewardInInbox_") + (Navigation.GetCurrentScreen() == ScreenType.Home ? "Shop" : "Home"), onDone);
        return true;
    }

    private static bool IsShown<T>(IMenu<T> menu) where T : AnimatedScreen => menu.IsInstantiated() && !menu.Get()!.IsHidden();

    private void ShowPresents(List<LootReward>? rewards, GenericRewardStyle style)
    {
        if (rewards is { Count: > 0 }) ShowGenericRewardSequence(rewards, null, style, menus.Refresh, checkForDraftRewards: true);
    }
}

public sealed partial class MenuSystems : IInboxChangeListener
{
    /// <summary>Letters may arrive without an update of the player's state, so that they are checked here.</summary>
    public void HandleOnAllInboxItemsUpdated() => viewCommandExecutor.TryShowLoyaltyRewardNotificationIfNeeded(() => { });
    public void HandleOnInboxItemChanged(IInboxItem item) { }
    public void HandleOnInboxItemRemoved(InboxItemGUID id) { }
}
