using KalnMeta;

namespace KalnClient;

/// <summary>Waits in the menus until the server asks whether the account may go, which can be at any time.</summary>
/// <param name="tryShow">Whether there was something to ask or to tell.</param>
internal sealed class RightToBeForgottenFlowCommand(IViewCommandExecutor viewCommandExecutor, Func<bool> tryShow) : ViewCommandBase(viewCommandExecutor)
{
    private bool _isWaiting;

    public void Execute()
    {
        if (_isWaiting) return;
        _isWaiting = true;
        GlobalEvents.AddGameStateUpdatedEveryTimeAction(UserProgressionSaveType.All, HandleOnGameStateUpdated);
    }

    /// <summary>After a battle the menus ask by themselves, and then it waits again.</summary>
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
