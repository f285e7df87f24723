using Engine;

namespace KalnClient;

/// <summary>
/// Tells how the one base camera is set up while this proxy is the chosen one. A proxy can also lay that camera over
/// another one, which is then the base.
/// </summary>
public sealed class CameraProxy : Behaviour
{
    /// <summary>The highest of the enabled proxies is chosen.</summary>
    public int Priority;

    /// <summary>Switches the proxy on when it starts.</summary>
    public bool autoEnable;

    /// <summary>Moves the base camera to this proxy, or to the place below.</summary>
    public bool syncTransform;
    public bool updateSettingsEveryFrame = true;
    public bool UseManualTransform;

    /// <summary>In the world; angles in degrees.</summary>
    public Vector3 cameraPosition, cameraRotation;
    public CameraType renderType = CameraType.Base;

    /// <summary>0 the default renderer, 1 that of battles, 2 that of the hero's details.</summary>
    public int renderer;
    public Camera? newBaseCamera;

    /// <summary>The place in the stack of <see cref="newBaseCamera"/>.</summary>
    public int stackIndex;
    public float nearClipPlane, farClipPlane;
    public bool orthographic;
    public float OrthographicSize, fieldOfView;

    /// <summary>Below 1 the camera leans in: it sees that share of its height.</summary>
    public float Lean = 1;

    /// <summary>The layers that are drawn.</summary>
    public int CullingMask;
    private Camera? _lastCamera;
    private bool _init;

    public new bool Enabled => ActiveAndEnabled;
    public Camera? NewBaseCamera => newBaseCamera;
    public bool IsOverlay() => renderType == CameraType.Overlay;

    protected override void OnStarted()
    {
        if (autoEnable) ToggleCamera(true);
    }

    public void ToggleCamera(bool enabled)
    {
        var baseCamera = Globals.Get()?.baseCamera;
        if (!_init && baseCamera != null)
        {
            baseCamera.AddCameraProxy(this);
            _init = true;
        }
        if (enabled)
        {
            if (Enabled && baseCamera != null) baseCamera.UpdateProxy();
        }
        else if (IsOverlay() && newBaseCamera != null && _lastCamera != null)
        {
            newBaseCamera.Stack.Remove(_lastCamera);
        }
    }

    /// <param name="firstTime">The proxy has just been chosen.</param>
    public void SetCameraSettings(BaseCamera baseCamera, bool firstTime)
    {
        if (!Enabled || !(firstTime || updateSettingsEveryFrame)) return;
        var camera = _lastCamera = baseCamera.Camera;
        baseCamera.ChangeRenderType(renderType);
        if (IsOverlay() && newBaseCamera != null)
        {
            if (newBaseCamera.Type != CameraType.Base) newBaseCamera.Type = CameraType.Base;
            AddToCameraStack(camera, stackIndex);
        }
        (camera.Near, camera.Far, camera.Orthographic, camera.Size) = (nearClipPlane, farClipPlane, orthographic, OrthographicSize * Lean);
        (camera.FieldOfView, camera.Mask, camera.RendererIndex) = (fieldOfView, CullingMask, renderer);
    }

    /// <param name="index">The end when there is none, or the stack is shorter.</param>
    public void AddToCameraStack(Camera stackedCamera, int? index)
    {
        if (newBaseCamera != null) BaseCamera.Lay(stackedCamera, newBaseCamera, index);
    }

    /// <inheritdoc cref="SetCameraSettings"/>
    public void SyncCameraTransform(Camera camera, bool firstTime)
    {
        if (!syncTransform || !Enabled || !(firstTime || updateSettingsEveryFrame)) return;
        _lastCamera = camera;
        camera.Transform.Position = UseManualTransform ? cameraPosition : Transform.Position;
        if (UseManualTransform) camera.Transform.Angles = cameraRotation;
        else camera.Transform.Rotation = Transform.Rotation;
    }
}
