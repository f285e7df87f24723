using Engine;

namespace KalnClient;

/// <summary>Holds the settings of the main camera for the time that this proxy is the chosen one. A proxy can also lay that camera over another one, which then becomes the base.</summary>
public sealed class CameraProxy : Behaviour
{
    /// <summary>The enabled proxy with the highest priority is chosen.</summary>
    public int Priority;

    /// <summary>Whether the proxy switches itself on when it starts.</summary>
    public bool autoEnable;

    /// <summary>Whether the proxy also places the main camera: at this object, or at <see cref="cameraPosition"/> if <see cref="UseManualTransform"/> is set.</summary>
    public bool syncTransform;
    public bool updateSettingsEveryFrame = true;
    public bool UseManualTransform;

    /// <summary>The position in the world, and the angles in degrees.</summary>
    public Vector3 cameraPosition, cameraRotation;
    public CameraType renderType = CameraType.Base;

    /// <summary>The renderer: 0 for the default one, 1 for battles, 2 for a hero's details.</summary>
    public int renderer;
    public Camera? newBaseCamera;

    /// <summary>The place in the stack of <see cref="newBaseCamera"/>.</summary>
    public int stackIndex;
    public float nearClipPlane, farClipPlane;
    public bool orthographic;
    public float OrthographicSize, fieldOfView;

    /// <summary>The share of its usual height that the camera shows. Below 1 it is zoomed in.</summary>
    public float Lean = 1;

    /// <summary>The layers that the camera draws.</summary>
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

    /// <param name="firstTime">Whether the proxy has just been chosen.</param>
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

    /// <param name="index">The place in the stack; null for the end, which is also used when the stack is shorter.</param>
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
