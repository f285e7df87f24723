/*
 * Sets up a stage with one unit and a camera, and lets the debug controls change it while it is
 * shown. Build makes the stage, then the camera, then the unit; the controls work on that camera
 * and model, so they need Build to have run. Each control stores its value in a field and calls
 * the method that applies it, which lets ShowUnit carry turning and effects over to the next unit.
 */
using Art;
using Engine;

namespace KalnClient;

/// <summary>Shows any unit of the player's side alone on its stage, to take pictures of the game.</summary>
internal sealed class PhotoPage : MenuPage
{
    private const int Nearest = 6, Furthest = 22;
    /// <summary>
    /// Front is 16 degrees past a half turn, so the unit stands slightly aslant to the camera on
    /// the negative Z side.
    /// </summary>
    private const float Front = 196, EyeHeight = 2, Rise = 0.095f;

    private SceneObject? _model;
    private Camera _camera = null!;
    /// <summary>
    /// _chosen is a position in Units, which is read afresh each time, and not the id of a unit.
    /// _turnSpeed is kept while turning is off.
    /// </summary>
    private int _chosen, _distance = 16, _turnSpeed = 15;
    private bool _turns, _hasEffects = true;

    public override string Name => "photo";
    public override int Order => 23;

    private List<string> Units => Player.Progression.UnitProgression.GetAllUnits().ConvertAll(it => it.Id);

    protected override (string, Action<MenuSystems>)[] States => [("Alone", _ => Build())];

    protected override DebugElement[] Controls =>
    [
        new DebugChoice("Who", Units, () => _chosen, to =>
        {
            _chosen = to;
            ShowUnit();
        }),
        new DebugNumber("How far away", Nearest, Furthest, () => _distance, to =>
        {
            _distance = to;
            Look();
        }),
        new DebugToggle("It turns", () => _turns, to =>
        {
            _turns = to;
            Turn();
        }),
        new DebugNumber("Degrees in a second", -360, 360, () => _turnSpeed, to =>
        {
            _turnSpeed = to;
            Turn();
        }),
        new DebugButton("To the front", () =>
        {
            // Turning is stopped first, or the unit would at once move on from the angle set
            // below.
            _turns = false;
            Turn();
            _model!.Transform.LocalAngles = new(0, Front, 0);
        }),
        new DebugToggle("Its effects", () => _hasEffects, to =>
        {
            _hasEffects = to;
            ShowEffects();
        }),
        new DebugButton("Cheer", () => _model!.Get<UnitMid>()!.PlayCheer()),
    ];

    private void Build()
    {
        StageArt.Evening();
        StageArt.Hall();
        StageArt.Podium(Palette.Cyan);
        RenderSettings.Ambient = new(0.42f, 0.50f, 0.86f);
        _camera = new SceneObject("Camera") { Tag = "MainCamera" }.Add<Camera>();
        (_camera.FieldOfView, _camera.Near, _camera.Far) = (31, 1, 100);
        Look();
        ShowUnit();
    }

    private void Look()
    {
        // The height grows with the distance, so the camera looks down at the same angle, about 5
        // degrees, from near and far. At 16 it stands at 2 + 16 * 0.095 = 3.52.
        _camera.Transform.Position = new(0, EyeHeight + _distance * Rise, -_distance);
        _camera.Transform.LookAt(new(0, EyeHeight, 0));
    }

    private void ShowUnit()
    {
        if (_model != null) EngineObject.Destroy(_model);
        _model = UnitArt.LargeModel(UnitArt.Look(Units[_chosen]));
        _model.Transform.LocalAngles = new(0, Front, 0);
        _model.Add<RotateObject>();
        Turn();
        ShowEffects();
    }

    private void ShowEffects()
    {
        // Inactive ones are included, or effects that were switched off could not be found to
        // switch them on again.
        foreach (var effect in _model!.GetInChildren<ParticleSystem>(inactive: true)) effect.SceneObject.SetActive(_hasEffects);
    }

    private void Turn()
    {
        var turning = _model!.Get<RotateObject>()!;
        // Standing still is a speed of 0, so the component stays on the model and Turn can always
        // find it.
        turning.localRotationSpeedY = _turns ? _turnSpeed : 0;
        turning.InitRotation();
    }
}
