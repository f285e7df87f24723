using KalnMeta;

namespace KalnClient;

public partial interface IViewCommandExecutor
{
    /// <summary>All presents at once.</summary>
    void ClaimAllInboxItems();
}

// Letters. The progression gives each present once, however often it is asked.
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

    /// <summary>The player may come back from a page that has given something.</summary>
    public void HandleApplicationFocusChanged(bool hasFocus)
    {
        _hasFocus = hasFocus;
        if (hasFocus) TryShowLoyaltyRewardNotificationIfNeeded(() => { });
    }

    /// <summary>Once for what the club has given, or what was bought on a page outside. The shop and the home page hand it over, so the player is sent to the one that is not open.</summary>
    public bool TryShowLoyaltyRewardNotificationIfNeeded(Action onDone)
    {
        // Whoever fights or looks at something else hears of it later.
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
    /// <summary>Letters may come without a sync of the player's state.</summary>
    public void HandleOnAllInboxItemsUpdated() => viewCommandExecutor.TryShowLoyaltyRewardNotificationIfNeeded(() => { });
    public void HandleOnInboxItemChanged(IInboxItem item) { }
    public void HandleOnInboxItemRemoved(InboxItemGUID id) { }
}
