using Engine;

namespace KalnClient;

/// <summary>Sets the light for everything on a board: sun, sky, edges of figures and the haze in the distance. It ends when the board is destroyed.</summary>
public sealed class GlobalMaterialControl : Behaviour
{
    /// <summary>The light of the sun.</summary>
    public Color realtimeLightColor = Color.White;
    public float realtimeLightIntensity = 1;

    /// <summary>The tint of all light.</summary>
    public Color globalTintColor = Color.White;
    public Color globalRimColor = new(0.5f, 0.5f, 0.5f);
    public float globalRimPower = 1;

    /// <summary>The light that figures get from the sky.</summary>
    public Color globalUnitAmbientColor = Color.Black;

    /// <summary>The colours of the haze: the usual one, and that of the thickest haze.</summary>
    public Color fogStartColor = new(0, 1, 1), fogColor = new(0, 1, 1);

    /// <summary>The thickness of the haze, from 0 to 1.</summary>
    public float targetFog = 1;

    /// <summary>The objects that never move, which are drawn as one.</summary>
    public List<SceneObject> staticBatchedProps = [];
    private (Mood Mood, Color Ambient) _before;
    private Mood? _own;

    public void SetRimColors() => Change(mood => mood with { Rim = Light(globalRimColor * globalTintColor, globalRimPower) });

    public void SetTintColors()
    {
        SetRealtimeLight(realtimeLightColor, realtimeLightIntensity);
        RenderSettings.Ambient = globalUnitAmbientColor * globalTintColor;
    }

    /// <summary>Changes only the light of the sun, until all light is set again.</summary>
    public void SetRealtimeLight(Color color, float intensity) => Change(mood => mood with { KeyColor = Light(color * globalTintColor, intensity) });

    public void UpdateFog(float targetFog)
    {
        this.targetFog = targetFog;
        SetFogColors();
    }

    public void SetFogColors() => Change(mood => mood with { Haze = Light(Color.Lerp(fogStartColor, fogColor, Math.Clamp(targetFog, 0, 1)), 1) });

    protected override void OnEnabled()
    {
        _before = (RenderSettings.Mood, RenderSettings.Ambient);
        SetRimColors();
        SetTintColors();
        SetFogColors();
        TurnSun();
    }

    protected override void OnStarted()
    {
        BattleShape.Follow(this, _ => TurnSun());
        if (staticBatchedProps.Count > 0) Mesh.Batch(staticBatchedProps);
    }

    protected override void OnDisabled()
    {
        // The former light is restored, unless other code has changed the light meanwhile.
        if (RenderSettings.Mood == _own) (RenderSettings.Mood, RenderSettings.Ambient) = _before;
    }

    /// <summary>Turns the sun so that it always shines from behind the camera. Figures with the sun behind them would be dark and hard to tell apart.</summary>
    private void TurnSun()
    {
        if (RenderSettings.Mood == _own) Change(mood => mood with { Key = Vector3.Transform(Mood.Day.Key, BattleShape.ToPlayer) });
    }

    private void Change(Func<Mood, Mood> change) => RenderSettings.Mood = _own = change(RenderSettings.Mood);
    private static Vector3 Light(Color color, float power) => new Vector3(color.R, color.G, color.B) * power;
}

/// <summary>Draws props that never move as one, for props that belong to no board.</summary>
public sealed class BatchStaticProps : Behaviour
{
    public List<SceneObject> staticBatchedProps = [];

    protected override void OnStarted() => Mesh.Batch(staticBatchedProps);
}
