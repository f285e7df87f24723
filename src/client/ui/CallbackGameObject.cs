using Engine;

namespace KalnClient;

/// <summary>Calls back once a frame, for objects that are no components. Callers that add a callback have to remove it.</summary>
public sealed class CallbackGameObject : Behaviour
{
    public Action? OnUpdate, OnLateUpdate, OnFixedUpdate, OnDisableCallback;

    protected override void OnFrame() => OnUpdate?.Invoke();
    protected override void OnLateFrame() => OnLateUpdate?.Invoke();
    protected override void OnFixedStep() => OnFixedUpdate?.Invoke();
    protected override void OnDisabled() => OnDisableCallback?.Invoke();
}
