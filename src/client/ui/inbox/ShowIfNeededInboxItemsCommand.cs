using KalnMeta;

namespace KalnClient;

public sealed partial class ViewCommandExecutor
{
    private ShowIfNeededInboxItemsCommand? _showIfNeededInboxItems;

    public void ShowIfNeededInboxItems(Action? postAction) => (_showIfNeededInboxItems ??= new(menus)).Execute(postAction);
}

/// <summary>Shows items of the inbox that came too late to be shown directly: a message and then the rewards, one item after the other. Letters stay in the inbox.</summary>
internal sealed class ShowIfNeededInboxItemsCommand(MenuSystems menus)
{
    private readonly Queue<(InboxItemGUID Id, Action Show)> _steps = [];
    private readonly List<Action> _postActions = [];
    private bool _isShowing;

    /// <summary>Whether the message before an item is waiting for the player's answer.</summary>
    private bool _isTelling;
    private KalnBasePopup? _message;

    private IInboxProgression Inbox => menus.Player.InboxProgression;
    private IViewCommandExecutor Commands => menus.viewCommandExecutor;

    /// <param name="postAction">Called in any case, when no item is left.</param>
    public void Execute(Action? postAction)
    {
        if (postAction != null) _postActions.Add(postAction);
        // While items are being shown, a further call only waits for their end.
        if (_isShowing && !IsMessageLost) return;
        _steps.Clear();
        foreach (var item in Inbox.GetInboxItems())
            if (CreateStep(item) is { } show) _steps.Enqueue((item.id, show));
        ProcessNextInboxItem();
    }

    /// <summary>Whether the message was replaced by another one or destroyed with its scene. Its item is still in the inbox then.</summary>
    private bool IsMessageLost => _isTelling && (_message == null || _message.IsHidden());

    private void ProcessNextInboxItem()
    {
        var hasBrought = _isShowing;
        _isShowing = _isTelling = false;
        while (_steps.TryDequeue(out var step))
        {
            // The item may have been claimed in another way meanwhile.
            if (Inbox.GetInboxItem(step.Id) == null) continue;
            _isShowing = true;
            step.Show();
            return;
        }
        // The page below was filled before the rewards came.
        if (hasBrought) menus.Refresh();
        var next = _postActions.ToArray();
        _postActions.Clear();
        foreach (var action in next) action();
    }

    private Action? CreateStep(IInboxItem item) => item switch
    {
        DelayedPurchaseInboxItem { rewards.Count: > 0 } purchase => () => Tell("UI/PurchaseRewardsArrived_PopupText", () => Commands.ShowPurchaseRewardsCommand(new(purchase), null, ProcessNextInboxItem)),
        DelayedRewardsInboxItem delayed => () => ShowDelayedRewards(delayed),
        DelayedItemAscensionDraftInboxItem draft => () => Tell("UI/ItemAscensionDraftDelayed_Arrived_Description", () => Commands.ShowItemAscensionScreen(draft, _ => ProcessNextInboxItem())),
        _ => null,
    };

    /// <summary>Shows a message that can only be closed by an answer.</summary>
    private void Tell(string term, Action next)
    {
        (_message, _isTelling) = (menus.messagePopup.Get(), true);
        menus.messagePopup.Get()!.Show(term, okCallback: () =>
        {
            _isTelling = false;
            next();
        }, blocking: true);
    }

    private void ShowDelayedRewards(DelayedRewardsInboxItem item)
    {
        DelayedRewards rewards = new(item);
        (_message, _isTelling) = (menus.genericMessagePopup.Get(), true);
        Commands.ShowSimpleMessagePopup(label => KalnLocalization.Ui.DelayedRewardsArrivedText(label, item), () =>
        {
            _isTelling = false;
            switch (item.source)
            {
                case DelayedRewardsSource.SummoningPortal: Commands.OpenDelayedSummoningPortal(rewards, ProcessNextInboxItem); break;
                case DelayedRewardsSource.ResetUnit:
                    menus.Player.productsProgression.ClaimDelayedRewards(rewards);
                    Commands.ShowUnitResetSuccessPopup();
                    // The next message uses the same popup, so that this one has to close first.
                    menus.TellWhenReady(ProcessNextInboxItem);
                    break;
                default: Commands.ShowDelayedRewards(rewards, ProcessNextInboxItem); break;
            }
        });
    }
}
