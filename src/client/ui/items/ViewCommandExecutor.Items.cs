/*
 * Runs the item actions of the menus: equipping, upgrading, burning and ascending. A change goes
 * to the player's progression first, then the menus are refreshed, and only then does the caller's
 * callback run, so callbacks find the new state. The itemEquipment popup serves equipping, single
 * items and burning, while forgeConfirmation asks before items are burnt or ascended. Ascension
 * takes two steps: a request that is answered later with a draft of two candidates, and a claim
 * that turns the chosen one into an item.
 */
using KalnMeta;

namespace KalnClient;

// Equipping, improving and melting down items
public sealed partial class ViewCommandExecutor
{
    public void ShowEquipmentPopup(
        string unitId, ItemSlot slot, Action<ItemSlot, IItemModel, UnitStats>? onItemEquipped, Action<ItemSlot, IItemModel>? onItemUnequipped, Action<IItemModel>? onItemUpgraded,
        Action<List<ItemUID>, int>? onItemsBurned_itemUIDs_dustGained)
    {
        var units = menus.Player.UnitProgression;
        menus.itemEquipment.Get()!.ShowForEquipment(slot, units.GetUnit(unitId), Equip, Unequip);

        // An equipped item belongs to no stack, and has to be taken off first.
        IItemModel? Equip(ItemSlot at, IItemModel item)
        {
            if (item.ItemId is not ItemInventoryId stack) return null;
            // The progression decides whether the item can be worn. On null there is no sound,
            // refresh or callback, and the popup gets null as well.
            var (change, worn) = units.EquipItem(unitId, at, stack);
            if (worn == null) return null;
            SoundPlayer.Instance?.OnItemEquipped();
            menus.Refresh();
            onItemEquipped?.Invoke(at, worn, change);
            return worn;
        }

        void Unequip(ItemSlot at, IItemModel item)
        {
            // The callback gets the item that the progression hands back, not the one the popup
            // passed in. If nothing was taken off, nothing else happens.
            if (units.UnequipItem(unitId, at).Item is not { } stack) return;
            SoundPlayer.Instance?.OnItemEquipped();
            menus.Refresh();
            onItemUnequipped?.Invoke(at, stack);
        }
    }

    public void ShowItemUpgradePopup(IItemModel item, Action<bool>? onClose) => menus.itemEquipment.Get()!.ShowForItem(item, onClose);
    public void ShowItemBurningPopup(Action<bool>? onClose, ResourceBarWidget? dustWidget) => menus.itemEquipment.Get()!.ShowForBurn(null, null, onClose, dustWidget);

    /// <returns>Null when nothing has changed.</returns>
    public IItemModel? UpgradeItem(IItemModel item)
    {
        switch (item.CanUpgrade())
        {
            case OperationRequirements.Ready:
                var upgraded = menus.Player.itemProgression.UpgradeItem(item.ItemId!);
                menus.heroDetails.Try(page => page.MarkEquippedItemDirty());
                menus.Refresh();
                return upgraded;
            case OperationRequirements.MissingResources:
                // Only the first missing cost is shown, even if several are short. A cost that is
                // no resource type is shown as gold.
                Self.ShowNotEnoughResourcesPopup(item.MissingUpgradeCosts()[0].GetResourceType() ?? ResourceType.gold, menus.itemEquipment.Get()!.AnimateHide);
                break;
        }
        // Also reached after the popup about missing resources, so null does not tell the caller
        // whether the player has seen a message.
        return null;
    }

    public void BurnItemsWithConfirmation(Dictionary<ItemInventoryId, int> items, BurnItemUiSource source, Action? onCancelled, Action? onBurned, ResourceBarWidget? dustWidget)
    {
        var (progression, popup) = (menus.Player.itemProgression, menus.forgeConfirmation.Get()!);
        // Each stack counts with the number of its items to be burnt. The sums are taken while the
        // items still exist, and the same numbers serve the question and the animations.
        var (dust, gold) = (items.Sum(it => progression.DustGainedWhenDusting(it.Key, it.Value)), items.Sum(it => progression.GoldGainedWhenDusting(it.Key, it.Value)));
        popup.ShowForBurning(dust, gold, onCancelled, () =>
        {
            // The gained resources fly out of the fire.
            ManualResourceAnimationTrigger?[] gains =
                [dustWidget == null ? QueueManualAnimationTriggeringOfResourceToBar(ResourceBarContentType.Dust, dust) : null, QueueManualAnimationTriggeringOfResourceToBar(ResourceBarContentType.Gold, gold)];
            // The widget hides the gain before the items are destroyed and animates it at the end.
            // Without a widget, the dust goes through the queued trigger instead, so it is
            // animated only once.
            dustWidget?.HideAmount(dust);
            progression.DestroyItemsForDust(items, source);
            menus.Refresh();
            onBurned?.Invoke();
            foreach (var gain in gains) gain?.Execute(new(popup.ParticleEmitterPosition, 0));
            dustWidget?.AnimateAmount(dust, dustWidget.PlaceOf(popup.ParticleEmitterPosition));
        });
    }

    public void AscendItemWithConfirmationCommand(IItemModel ascendingItem, Action? onCancelAction, Action? onTimeoutAction, Action<IItemModel?>? onConfirmAction)
    {
        // The page would show the used items until it is filled again.
        if (menus.Player.itemProgression.GetItem(ascendingItem.ItemId!) == null)
        {
            // The item is already gone, for example used up by an earlier ascension. None of the
            // three callbacks is called.
            menus.Refresh();
            return;
        }
        menus.forgeConfirmation.Get()!.ShowForAscension(ItemAscensionCosts.Of(ascendingItem.AscensionCosts()), onCancelAction, Ascend);

        void Ascend()
        {
            // Only the first answer counts, which can also be the timeout. A later result comes to the inbox.
            var (isOver, isSent) = (false, false);
            Self.ShowLoadingPopupWithTimeout("UI/RovarUzaRudido_ConnectingToServer", GameEventTimeoutInSeconds, () =>
            {
                if (End()) Self.ShowMessagePopup("UI/AscendItem_Connection_Message_Timeout", onTimeoutAction!, false);
            });
            // isSent is set only when the call has returned. If HandleOnFinished runs during the
            // call with null, it still sees false and only closes the loading popup; a refusal is
            // then reported once, by the branch below.
            isSent = menus.Player.itemProgression.AscendItem(ascendingItem.ItemId!, HandleOnFinished) == ItemAscensionStatus.OK;
            menus.Refresh();
            if (!isSent)
            {
                // The result is ignored on purpose: HandleOnFinished may have ended the wait
                // already, and the message is due in both cases.
                End();
                Self.ShowMessagePopup("UI/AscendItem_Connection_Message_Client_Error", onCancelAction!, false);
            }

            // Returns true to the first caller only. If the timeout comes first, a draft that
            // arrives later gets false and opens no screen over the timeout message.
            bool End()
            {
                if (isOver) return false;
                isOver = true;
                HideLoadingPopup();
                return true;
            }

            void HandleOnFinished(DelayedItemAscensionDraftInboxItem? draft)
            {
                if (!End()) return;
                if (draft != null) ShowItemAscensionScreen(draft, onConfirmAction);
                // If the game itself has refused, it has shown its own message.
                else if (isSent) Self.ShowMessagePopup("UI/AscendItem_Connection_Message_Server_Error", onCancelAction!, false);
            }
        }
    }

    /// <param name="onConfirmAction">Called with the new item; null when it was claimed before.</param>
    public void ShowItemAscensionScreen(DelayedItemAscensionDraftInboxItem itemAscensionDraft, Action<IItemModel?>? onConfirmAction)
    {
        var items = menus.Player.itemProgression;
        menus.itemAscension.Get()!.Show(
            new(
                itemAscensionDraft.id, items.GetItem(itemAscensionDraft.oldItemConfigId), items.GetItem(itemAscensionDraft.itemConfigIdA), items.GetItem(itemAscensionDraft.itemConfigIdB),
                itemAscensionDraft.unitId),
            (inboxItemId, itemConfigId, unitId) =>
            {
                // The item is claimed only when the player has chosen, so until then the draft
                // remains unclaimed. The refresh and the callback follow even if the claim gives
                // null.
                var item = items.ClaimAscendItem(inboxItemId, itemConfigId, unitId!);
                menus.heroDetails.Try(page => page.MarkEquippedItemDirty());
                menus.Refresh();
                onConfirmAction?.Invoke(item);
            });
    }
}
