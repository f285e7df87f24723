namespace Engine;

/// <summary>Runs after the cameras it wants have drawn all that they see.</summary>
public interface IRenderPass
{
    /// <summary>Last is the camera after which a picture on the screen lacks only what has no camera.</summary>
    bool Wants(Camera camera, bool last);
    void Draw(IPainter painter);
}

public interface IPainter
{
    /// <summary>What has been drawn so far.</summary>
    RenderTexture Drawn { get; }

    /// <summary>Copies a picture, scaled to fit. With a material that has an "_Amount" it is blurred by that: from side to side in pass 0, up and down in pass 1.</summary>
    void Blit(Texture from, RenderTexture to, Material? material, int pass);
}

/// <summary>They run without a window too, on a painter that does nothing, so every request is answered.</summary>
public static class RenderPasses
{
    public static List<IRenderPass> All => PerWorld<List<IRenderPass>>.Current;

    internal static void Run(Camera camera, bool last, IPainter painter)
    {
        var all = All;
        for (var i = 0; i < all.Count; i++)
            try
            {
                if (all[i].Wants(camera, last)) all[i].Draw(painter);
            }
            catch (Exception e) { Log.Exception(e); }
    }

    /// <summary>The order in which cameras draw on the screen: each base camera, then its stack.</summary>
    internal static void RunUnseen(World world)
    {
        if (All.Count == 0) return;
        var cameras = world.Live<Camera>();
        var painter = PerWorld<Unseen>.Current;
        for (var i = 0; i < cameras.Count; i++)
        {
            if (cameras[i] is not { Type: CameraType.Base, Target: null } camera) continue;
            Run(camera, camera.LastInStack < 0, painter);
            for (var k = 0; k < camera.Stack.Count; k++)
                if (camera.Stack[k] is { ActiveAndEnabled: true } over) Run(over, k == camera.LastInStack, painter);
        }
    }

    sealed class Unseen : IPainter
    {
        public RenderTexture Drawn { get; } = new(1, 1);
        public void Blit(Texture from, RenderTexture to, Material? material, int pass) { }
    }
}
