using Engine;

namespace KalnClient;

/// <summary>Tells objects that are no components about frames. Who adds a callback takes it back.</summary>
public sealed class CallbackGameObject : Behaviour
{
    public Action? OnUpdate, OnLateUpdate, OnFixedUpdate, OnDisableCallback;

    protected override void OnFrame() => OnUpdate?.Invoke();
    protected override void OnLateFrame() => OnLateUpdate?.Invoke();
    protected override void OnFixedStep() => OnFixedUpdate?.Invoke();
    protected override void OnDisabled() => OnDisableCallback?.Invoke();
}
