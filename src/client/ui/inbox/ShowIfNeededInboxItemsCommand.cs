using KalnMeta;

namespace KalnClient;

public sealed partial class ViewCommandExecutor
{
    private ShowIfNeededInboxItemsCommand? _showIfNeededInboxItems;

    public void ShowIfNeededInboxItems(Action? postAction) => (_showIfNeededInboxItems ??= new(menus)).Execute(postAction);
}

/// <summary>Hands over what came while nobody waited for it: a message and then the rewards, one item after the other. Letters stay where they are.</summary>
internal sealed class ShowIfNeededInboxItemsCommand(MenuSystems menus)
{
    private readonly Queue<(InboxItemGUID Id, Action Show)> _steps = [];
    private readonly List<Action> _postActions = [];
    private bool _isShowing;

    /// <summary>The message before the item waits for its answer.</summary>
    private bool _isTelling;
    private KalnBasePopup? _message;

    private IInboxProgression Inbox => menus.Player.InboxProgression;
    private IViewCommandExecutor Commands => menus.viewCommandExecutor;

    /// <param name="postAction">Comes in any case, when nothing waits any more.</param>
    public void Execute(Action? postAction)
    {
        if (postAction != null) _postActions.Add(postAction);
        // Whoever asks meanwhile waits for the same items.
        if (_isShowing && !IsMessageLost) return;
        _steps.Clear();
        foreach (var item in Inbox.GetInboxItems())
            if (CreateStep(item) is { } show) _steps.Enqueue((item.id, show));
        ProcessNextInboxItem();
    }

    /// <summary>Another message has taken its place, or it has gone with its scene: its item is still there.</summary>
    private bool IsMessageLost => _isTelling && (_message == null || _message.IsHidden());

    private void ProcessNextInboxItem()
    {
        var hasBrought = _isShowing;
        _isShowing = _isTelling = false;
        while (_steps.TryDequeue(out var step))
        {
            // Somebody may have claimed it elsewhere.
            if (Inbox.GetInboxItem(step.Id) == null) continue;
            _isShowing = true;
            step.Show();
            return;
        }
        // The page below was filled before.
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

    /// <summary>Only an answer leads on.</summary>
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
                    // The next message takes the same place.
                    menus.TellWhenReady(ProcessNextInboxItem);
                    break;
                default: Commands.ShowDelayedRewards(rewards, ProcessNextInboxItem); break;
            }
        });
    }
}
