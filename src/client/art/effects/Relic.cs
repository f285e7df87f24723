using Engine;

namespace Art;

/// <summary>The hat or the weapon of a fallen unit. It drops to the ground within the dust, lies there for a moment, and fades.</summary>
internal sealed class Relic : Behaviour
{
    private const float High = 0.9f, Falls = 0.2f, Bounces = 0.2f, Lies = 1.2f, Goes = 0.2f, LeanOfHat = 40;

    private static readonly int _alpha = Shader.Id("_Alpha");

    [Setting] private Transform? _body;

    /// <summary>The angle by which the thing leans towards the camera, which would see only the edge of many hats.</summary>
    [Setting] private float _lean;
    private float _age, _turn;

    /// <returns>Null for a unit that leaves nothing.</returns>
    public static SceneObject? Of(string unitId)
    {
        var look = UnitArt.Look(unitId);
        if (UnitBuilder.BakeRelic(look) is not var (mesh, isHat)) return null;
        SceneObject root = new($"Relic of {unitId}");
        var relic = root.Add<Relic>();
        (relic._body, relic._lean) = (PropArt.AddBody(root, mesh), isHat ? LeanOfHat : 0);
        return root;
    }

    protected override void OnEnabled()
    {
        // A weapon that points away from the player would seem to stand.
        (_age, _turn) = (0, Rng.Range(-35, 35f) + (_lean > 0 ? 0 : 90));
        Move();
    }

    protected override void OnFrame()
    {
        _age += Clock.Delta;
        if (_age >= Lies + Goes) KalnClient.EffectPool.Release(SceneObject);
        else Move();
    }

    private void Move()
    {
        var (fall, bounce) = (MathF.Min(1, _age / Falls), Math.Clamp((_age - Falls) / Bounces, 0, 1));
        var high = High * (1 - fall * fall) + 1.6f * bounce * (1 - bounce);
        // A weapon is flat, so it lies where no plant behind the fallen hides it.
        _body!.LocalPosition = new(0, high, _lean > 0 ? 0 : -0.7f);
        _body.LocalRotation = Turn.About(Vector3.UnitY, _turn) * Turn.About(Vector3.UnitX, _lean + 70 * (1 - fall) + 18 * (1 - bounce));
        _body.SceneObject.Get<MeshRenderer>()!.Block[_alpha] = MathF.Min(1, (Lies + Goes - _age) / Goes);
    }
}
