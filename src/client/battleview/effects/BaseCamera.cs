using Engine;

namespace KalnClient;

/// <summary>The one main camera. The chosen proxy tells how it is set up.</summary>
public sealed partial class BaseCamera : Behaviour
{
    private readonly List<CameraProxy> _proxies = [];
    private CameraProxy? _currentProxy;

    public Camera Camera { get; private set; } = null!;

    protected override void OnCreated() => Camera = Get<Camera>()!;
    protected override void OnFrame() => UpdateProxy();

    public void AddCameraProxy(CameraProxy? proxy)
    {
        if (proxy != null) _proxies.Add(proxy);
    }

    public void UpdateProxy()
    {
        _proxies.RemoveAll(proxy => proxy == null);
        CameraProxy? chosen = null;
        foreach (var proxy in _proxies)
        {
            if (proxy.Enabled && (chosen is null || proxy.Priority > chosen.Priority)) chosen = proxy;
        }
        if (chosen is null) return;
        bool isNew = chosen != _currentProxy;
        if (isNew && _currentProxy != null) _currentProxy.ToggleCamera(false);
        _currentProxy = chosen;
        chosen.SetCameraSettings(this, isNew);
        chosen.SyncCameraTransform(Camera, isNew);
    }

    public void ChangeRenderType(CameraType renderType) => Camera.Type = renderType;
}
