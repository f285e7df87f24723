namespace Engine;

/// <summary>
/// Shows the particles, trail or line of its object as a part of the interface, at its place among the other graphics and measured in canvas units. Quads that would lie on the ground face the viewer here.
/// </summary>
[StepIn(Phase.Layout)]
public sealed class QuadGraphic : Graphic
{
    private sealed class Inwards : IQuads
    {
        public QuadList To = null!;
        public Matrix4x4 Way;
        public Vector4 Window;
        public Color Tint;

        public void Add(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector2 ua, Vector2 ub, Vector2 uc, Vector2 ud, Color ab, Color cd)
        {
            (ab, cd) = (ab * Tint, cd * Tint);
            Add(a, ua, ab); Add(b, ub, ab); Add(c, uc, cd); Add(d, ud, cd);
        }

        private void Add(Vector3 at, Vector2 uv, Color color) =>
            To.Corners.Add(new Vertex { Position = Vector3.Transform(at, Way), Uv = uv * new Vector2(Window.X, Window.Y) + new Vector2(Window.Z, Window.W), Color = color });
    }

    private static readonly int _main = Shader.Id("_MainTex"), _tint = Shader.Id("_Color");
    private readonly Inwards _inwards = new();

    public QuadGraphic() => RaycastTarget = false;

    internal override void EngineStep() => Refill();

    protected override void Fill(QuadList quads)
    {
        if (Get<QuadRenderer>() is not { ActiveAndEnabled: true, Drawn: not null } source || source.SharedMaterial is not { } material || !Matrix4x4.Invert(Transform.LocalToWorld, out var inward)) return;
        Material = material;
        var texture = material.Has(_main) ? material.Get<Texture>(_main) : null;
        quads.Use(texture);
        (_inwards.To, _inwards.Way, _inwards.Window, _inwards.Tint) = (quads, inward, material.Window(_main), (material.Has(_tint) ? material.Get<Color>(_tint) : Color.White) * Color);
        var plane = Canvas.Of(Transform)?.Root.Transform ?? Transform;
        source.Fill(_inwards, new(Transform.Position - plane.Forward, plane.Right, plane.Up, plane.Forward, true, plane.Up * 0.45f), texture is not null);
    }
}
