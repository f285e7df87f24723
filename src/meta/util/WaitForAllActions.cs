namespace KalnMeta;

/// <summary>Runs finalAction when all actions added by AddSubAction are done.</summary>
/// <param name="waitForActivation">Whether finalAction also waits for <see cref="Activate"/>, so that actions can still be added when all earlier ones are done.</param>
public sealed class WaitForAllActions(Action finalAction, bool waitForActivation)
{
    private bool _finalActionCalled, _waitForActivation = waitForActivation;
    private int _numSubActions, _numSubActionsCalled;

    /// <returns>A callback that the caller runs when its action is done; only the first call counts.</returns>
    public Action AddSubAction()
    {
        _numSubActions++;
        bool called = false;
        return () =>
        {
            if (called) return;
            called = true;
            _numSubActionsCalled++;
            CheckCompletion();
        };
    }

    public void Activate()
    {
        _waitForActivation = false;
        CheckCompletion();
    }

    private void CheckCompletion()
    {
        if (_finalActionCalled || _waitForActivation || _numSubActions != _numSubActionsCalled) return;
        _finalActionCalled = true;
        finalAction();
    }
}
