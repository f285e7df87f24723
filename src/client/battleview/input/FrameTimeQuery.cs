using Engine;

namespace KalnClient;

public interface ITimeQuery
{
    float SecondsSinceAppStart();
}

/// <summary>The clock of the view. It starts with the real time and then runs at the speed of the battle.</summary>
public sealed class FrameTimeQuery : ITimeQuery, IDisposable
{
    private const string ProviderName = "TimeProvider";

    private readonly CallbackGameObject _callbackComponent;
    private float _timeSinceAppStart = Clock.RealNow;

    public FrameTimeQuery()
    {
        _callbackComponent = SceneObject.Find(ProviderName)?.Get<CallbackGameObject>() ?? CreateProvider();
        _callbackComponent.OnUpdate += OnUpdateCallback;
    }

    public float SecondsSinceAppStart() => _timeSinceAppStart;
    public void Dispose() => _callbackComponent.OnUpdate -= OnUpdateCallback;

    private void OnUpdateCallback() => _timeSinceAppStart += Clock.Delta;

    private static CallbackGameObject CreateProvider() => new SceneObject(ProviderName) { KeepAcrossScenes = true }.Add<CallbackGameObject>();
}
