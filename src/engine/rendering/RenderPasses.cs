namespace Engine;

/// <summary>Runs after the transparent objects of the cameras it wants.</summary>
public interface IRenderPass
{
    bool Wants(Camera camera, bool last);
    void Draw(IPainter painter);
}

public interface IPainter
{
    void Blit(Texture from, RenderTexture to, Material? material, int pass);
}

/// <summary>They run without a window too, on a painter that does nothing, so every request is answered.</summary>
public static class RenderPasses
{
    public static List<IRenderPass> All => PerWorld<List<IRenderPass>>.Current;
}
