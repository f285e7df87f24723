using Engine;

namespace KalnClient;

/// <summary>The main camera. The proxy with the highest priority sets it up.</summary>
public sealed partial class BaseCamera : Behaviour
{
    private readonly List<CameraProxy> _proxies = [];
    private readonly List<(Camera Camera, int? Index)> _pendingCameraStack = [];
    private CameraProxy? _currentProxy;
    private Color _defaultBackgroundColor;

    /// <summary>Whether proxies set up the camera. If not, it keeps its present settings.</summary>
    public bool UseProxySystem = true;

    public Camera Camera { get; private set; } = null!;

    protected override void OnCreated()
    {
        Camera = Get<Camera>()!;
        _defaultBackgroundColor = Camera.Background;
        Camera.Enabled = false;
    }

    protected override void OnFrame() => UpdateProxy();

    public void AddCameraProxy(CameraProxy? proxy)
    {
        if (proxy != null) _proxies.Add(proxy);
    }

    public void UpdateProxy()
    {
        if (!UseProxySystem)
        {
            Camera.Enabled = true;
            return;
        }
        _proxies.RemoveAll(proxy => proxy == null);
        // The present proxy is kept when another one has the same priority.
        var chosen = _currentProxy is { } current && current != null && current.Enabled ? current : null;
        foreach (var proxy in _proxies)
        {
            if (proxy.Enabled && (chosen is null || proxy.Priority > chosen.Priority)) chosen = proxy;
        }
        // Without a proxy the camera is switched off. Menus have cameras of their own, so their content would be drawn twice.
        Camera.Enabled = chosen != null;
        if (chosen is null) return;
        bool isNew = chosen != _currentProxy;
        if (isNew && _currentProxy != null) _currentProxy.ToggleCamera(false);
        _currentProxy = chosen;
        chosen.SetCameraSettings(this, isNew);
        chosen.SyncCameraTransform(Camera, isNew);
    }

    /// <summary>Makes the camera a base or an overlay. While it is an overlay itself, the cameras that were laid over it have to wait.</summary>
    public void ChangeRenderType(CameraType renderType)
    {
        if (renderType == Camera.Type) return;
        if (renderType == CameraType.Overlay) _pendingCameraStack.InsertRange(0, Camera.Stack.Select(camera => (camera, (int?)null)));
        Camera.Stack.Clear();
        Camera.Type = renderType;
        if (renderType == CameraType.Overlay) return;
        foreach (var (camera, index) in _pendingCameraStack) if (camera != null) AddToCameraStack(camera, index);
        _pendingCameraStack.Clear();
    }

    /// <summary>Lays a camera over this one.</summary>
    /// <param name="index">The place in the stack; null for the end, which is also used when the stack is shorter.</param>
    public void AddToCameraStack(Camera camera, int? index = null)
    {
        if (Camera.Type == CameraType.Overlay)
        {
            _pendingCameraStack.Add((camera, index));
            return;
        }
        Lay(camera, Camera, index);
    }

    /// <summary>Lays a camera over another one, unless it is there already.</summary>
    internal static void Lay(Camera camera, Camera below, int? index)
    {
        if (below.Stack.Contains(camera)) return;
        camera.Type = CameraType.Overlay;
        below.Stack.Insert(index is { } place && below.Stack.Count >= place ? place : below.Stack.Count, camera);
    }

    public void RemoveFromCameraStack(Camera camera)
    {
        _pendingCameraStack.RemoveAll(entry => entry.Camera == camera);
        Camera.Stack.Remove(camera);
    }

    public IReadOnlyList<Camera> GetCameraStack() => Camera.Stack;
    public void ResetBackgroundColor() => Camera.Background = _defaultBackgroundColor;

    /// <param name="rect">The part of the window, in fractions, for the lowest camera and all cameras that lie over it.</param>
    public void SetViewport(Rect rect)
    {
        var lowest = _currentProxy is not null && _currentProxy.IsOverlay() && _currentProxy.NewBaseCamera is { } other && other != null ? other : Camera;
        foreach (var camera in lowest.Stack.Prepend(lowest)) if (camera != null) camera.Viewport = rect;
    }
}
