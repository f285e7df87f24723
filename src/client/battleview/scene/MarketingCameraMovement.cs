/*
 * Stores the settings for a camera driven by keys and applies them in the battle. OnEnabled only
 * sets a flag; the next OnFrame then reads the preferences through InitFromPreferences, which
 * passes them to Init. After that OnFrame updates four ValueCollection objects, which turn held
 * keys into a wanted value, let the current value follow it and report changes to Camera. Changed
 * preferences take effect only when InitFromPreferences runs again.
 */
using System.Globalization;
using Engine;

namespace KalnClient;

/// <summary>Settings in the developers' menu for the camera of recordings.</summary>
public static class MarketingDebugOptions
{
    /// <summary>
    /// The names become part of the preference keys, as in
    /// "MarketingCameraMovementControls.Dampening.Zoom", so a renamed member loses its stored
    /// values.
    /// </summary>
    public enum Control { Position = 0, Zoom = 1, Pitch = 2 }

    private const string Controls = "MarketingCameraMovementControls.";

    /// <summary>The seconds that the camera needs to follow.</summary>
    public static float GetDampening(Control control) => Preferences.GetFloat($"{Controls}Dampening.{control}", 0.1f);

    /// <summary>The greatest change in a second.</summary>
    public static float GetMaxValueChange(Control control) => Preferences.GetFloat($"{Controls}MaxValue.{control}", control == Control.Pitch ? 50 : 10);
    public static bool IsCameraControlEnabled() => Preferences.GetInt(Controls + "IsEnabled") == 1;
    public static bool ShouldShowVignette() => Preferences.GetInt(Controls + "ShowVignette", 1) == 1;

    public static void SetDampening(Control control, float seconds) => Preferences.Set($"{Controls}Dampening.{control}", seconds.ToString(CultureInfo.InvariantCulture));
    public static void SetMaxValueChange(Control control, float value) => Preferences.Set($"{Controls}MaxValue.{control}", value.ToString(CultureInfo.InvariantCulture));
    public static void SetIsCameraControlEnabled(bool isOn) => Preferences.Set(Controls + "IsEnabled", isOn ? "1" : "0");
    public static void SetShowVignette(bool isOn) => Preferences.Set(Controls + "ShowVignette", isOn ? "1" : "0");
}

/// <summary>Lets a person who records the game move the battle's camera with keys: W and S, A and D, Q and E, Z and C. X resets it.</summary>
public sealed class MarketingCameraMovement : Behaviour
{
    public readonly record struct MinMax(float Min, float Max);

    /// <param name="Dampening">The seconds that the value needs to follow.</param>
    public sealed record Sensitivity(float Dampening = 0.5f, float MaxValueChangePerSecond = 10);

    private sealed class ValueCollection(Key more, Key less, Action<float> change)
    {
        public Sensitivity Sensitivity = new();
        private float _currentValue, _targetValue, _currentVelocity;

        public void Update(MinMax limits)
        {
            // At 10 a second and a frame of 0.02 seconds this is 0.2. A negative rate makes it
            // negative and so swaps the two keys.
            var by = Sensitivity.MaxValueChangePerSecond * Clock.Delta;
            if (Devices.KeyHeld(more)) _targetValue += by;
            if (Devices.KeyHeld(less)) _targetValue -= by;
            // Limits the wanted value itself, so that a key held at the limit piles up nothing
            // that the other key must first undo.
            _targetValue = Math.Clamp(_targetValue, limits.Min, limits.Max);
            var before = _currentValue;
            // Without Abs a negative rate would give Ease a lower bound above the upper one, and
            // Math.Clamp would throw.
            Ease(MathF.Abs(Sensitivity.MaxValueChangePerSecond));
            if (_currentValue != before) change(_currentValue);
        }

        public void Reset()
        {
            (_currentValue, _targetValue, _currentVelocity) = (0, 0, 0);
            change(0);
        }

        /// <summary>Follows the wanted value like a damped spring, without going beyond it.</summary>
        private void Ease(float fastest)
        {
            var seconds = Clock.Delta;
            if (seconds <= 0) return;
            // The floor keeps omega finite when the dampening is 0.
            var time = MathF.Max(0.0001f, Sensitivity.Dampening);
            var omega = 2 / time;
            var x = omega * seconds;
            // Approximates e to the power of -x: a time of 0.1 and a frame of 0.02 give omega 20,
            // x 0.4 and a decay of about 0.67.
            var decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
            // Bounds the speed by shortening the gap: at 10 a second and a time of 0.1, a gap of 5
            // counts as 1.
            var distance = Math.Clamp(_currentValue - _targetValue, -fastest * time, fastest * time);
            var goal = _currentValue - distance;
            var swing = (_currentVelocity + omega * distance) * seconds;
            _currentVelocity = (_currentVelocity - omega * swing) * decay;
            var value = goal + (distance + swing) * decay;
            // True if the step has passed the target from either side: from 4 towards 5, a value
            // of 5.1 becomes 5. Dropping the velocity ends the swing there.
            if (_targetValue > _currentValue == value > _targetValue) (value, _currentVelocity) = (_targetValue, 0);
            _currentValue = value;
        }
    }

    public CameraMovement Camera = null!;
    /// <summary>
    /// 0 has to lie within each range, or the next update would move the camera away from where
    /// Reset has put it.
    /// </summary>
    public MinMax MinMaxHeight = new(-20, 20), MinMaxHorizontalOffset = new(-20, 20), MinMaxZoom = new(-15, 15), MinMaxRotation = new(-40, 30);

    private readonly ValueCollection _verticalOffset, _horizontalOffset, _zoom, _rotation;
    private bool _initFromPreferences;

    public MarketingCameraMovement()
    {
        _verticalOffset = new(Key.W, Key.S, value => Camera.ChangeCameraVerticalOffset(value));
        _horizontalOffset = new(Key.D, Key.A, value => Camera.ChangeCameraHorizontalOffset(value));
        _zoom = new(Key.E, Key.Q, value => Camera.ChangeCameraZoom(value));
        _rotation = new(Key.C, Key.Z, value => Camera.ChangeCameraPitch(value));
    }

    public void InitFromPreferences()
    {
        // The negative rate for zoom makes E lower the value and Q raise it.
        Init(Of(MarketingDebugOptions.Control.Position), Of(MarketingDebugOptions.Control.Zoom, -1), Of(MarketingDebugOptions.Control.Pitch), MarketingDebugOptions.IsCameraControlEnabled());

        static Sensitivity Of(MarketingDebugOptions.Control control, int sign = 1) => new(MarketingDebugOptions.GetDampening(control), sign * MarketingDebugOptions.GetMaxValueChange(control));
    }

    public void Init(Sensitivity heightSensitivity, Sensitivity zoomSensitivity, Sensitivity rotationSensitivity, bool isFeatureEnabled)
    {
        _verticalOffset.Sensitivity = _horizontalOffset.Sensitivity = heightSensitivity;
        (_zoom.Sensitivity, _rotation.Sensitivity) = (zoomSensitivity, rotationSensitivity);
        Enabled = isFeatureEnabled;
        if (!isFeatureEnabled) ResetCameraValues();
    }

    public void ResetCameraValues()
    {
        foreach (var value in (ValueCollection[])[_verticalOffset, _horizontalOffset, _zoom, _rotation]) value.Reset();
    }

    protected override void OnEnabled() => _initFromPreferences = true;

    protected override void OnFrame()
    {
        if (_initFromPreferences)
        {
            _initFromPreferences = false;
            InitFromPreferences();
            // Init may just have disabled the component and reset the values, which held keys must
            // not move again.
            if (!Enabled) return;
        }
        if (KeyboardInputUtil.IsTyping) return;
        _verticalOffset.Update(MinMaxHeight);
        _horizontalOffset.Update(MinMaxHorizontalOffset);
        _zoom.Update(MinMaxZoom);
        _rotation.Update(MinMaxRotation);
        // Comes after the updates, so the reset wins over keys held in the same frame.
        if (Devices.KeyReleased(Key.X)) ResetCameraValues();
    }
}
