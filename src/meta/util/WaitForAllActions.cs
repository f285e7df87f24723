namespace KalnMeta;

/// <summary>Runs the final action when all others are done.</summary>
/// <param name="waitForActivation">Actions may be added until <see cref="Activate"/> even when all before them are done.</param>
public sealed class WaitForAllActions(Action finalAction, bool waitForActivation)
{
    private bool _finalActionCalled, _waitForActivation = waitForActivation;
    private int _numSubActions, _numSubActionsCalled;

    /// <returns>To be called when the action is done; only the first call counts.</returns>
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
