using KalnMeta;

namespace KalnClient;

/// <summary>Waits in the menus until the server asks whether to delete the account, which can happen at any time.</summary>
/// <param name="tryShow">Shows the question or the state of the deletion, and returns whether there was one.</param>
internal sealed class RightToBeForgottenFlowCommand(IViewCommandExecutor viewCommandExecutor, Func<bool> tryShow) : ViewCommandBase(viewCommandExecutor)
{
    private bool _isWaiting;

    public void Execute()
    {
        if (_isWaiting) return;
        _isWaiting = true;
        GlobalEvents.AddGameStateUpdatedEveryTimeAction(UserProgressionSaveType.All, HandleOnGameStateUpdated);
    }

    /// <summary>After a battle the menus start the command again.</summary>
    public override void CancelCommand()
    {
        if (_isWaiting) GlobalEvents.RemoveGameStateUpdatedEveryTimeAction(UserProgressionSaveType.All, HandleOnGameStateUpdated);
        _isWaiting = false;
    }

    private void HandleOnGameStateUpdated()
    {
        if (tryShow()) CancelCommand();
    }
}
