using Engine;

namespace Art;

/// <summary>
/// Takes the pictures of models that pages have asked for, a few in each frame, so that pages with many of them open at once. Until its turn comes, a picture
/// shows what was painted there before.
/// </summary>
/// <param name="layer">Only what lies there is seen.</param>
/// <param name="angle">In degrees, from one edge of the picture to the other.</param>
/// <param name="sight">From the model to the eye.</param>
sealed class Studio(int layer, float angle, Vector3 sight, Color ambient)
{
    const int PerFrame = 2, PerUnseenFrame = 8;

    /// <param name="Model">Is made beside the game.</param>
    /// <param name="Pose">Puts the model there, and tells the middle of the picture and half its height.</param>
    /// <param name="Develop">Changes the picture before it is shown: red, green, blue and alpha of each pixel.</param>
    /// <param name="Clear">When all have been taken; the same model may be in several.</param>
    public sealed record Order(Texture Texture, Task Model, Func<(SceneObject Model, Vector3 Middle, float Half)> Pose, Action<byte[]>? Develop, Action Clear);

    readonly List<Order> waiting = [], taken = [];
    RenderTexture? page;
    bool isOpen;

    public void Take(Order order)
    {
        waiting.Add(order);
        // No object does this: pictures are also asked for while templates are made, where objects stand still.
        if (!isOpen) World.Current.BeforeRender += TakePictures;
        isOpen = true;
    }

    void TakePictures()
    {
        // Without a window nobody sees them.
        if (!Camera.CanRender) waiting.Clear();
        if (waiting.Count == 0) return;
        if (!Pace.IsSpread || waiting.Exists(static order => order.Model.IsCompleted)) Open();
        if (waiting.Count > 0)
        {
            Pace.Owe();
            return;
        }
        foreach (var order in taken) order.Clear();
        taken.Clear();
        if (page != null) EngineObject.DestroyNow(page);
        page = null;
    }

    void Open()
    {
        var (mood, usual) = (RenderSettings.Mood, RenderSettings.Ambient);
        (RenderSettings.Mood, RenderSettings.Ambient) = (Mood.Stage, ambient);
        var camera = new SceneObject("Studio camera").Add<Camera>();
        (camera.Mask, camera.FieldOfView, camera.Near, camera.Far, camera.Background) = (1 << layer, angle, 1, 100, Color.Clear);
        try
        {
            for (int i = 0, count = 0; i < waiting.Count && (count < (Pace.IsUnseen ? PerUnseenFrame : PerFrame) || !Pace.IsSpread); i++)
            {
                var order = waiting[i];
                if (Pace.IsSpread && !order.Model.IsCompleted) continue;
                waiting.RemoveAt(i--);
                taken.Add(order);
                if (order.Texture == null) continue;
                Shoot(camera, order);
                count++;
            }
        }
        finally
        {
            EngineObject.DestroyNow(camera.SceneObject);
            (RenderSettings.Mood, RenderSettings.Ambient) = (mood, usual);
        }
    }

    void Shoot(Camera camera, Order order)
    {
        var texture = order.Texture;
        var (model, middle, half) = order.Pose();
        foreach (var part in model.GetInChildren<Renderer>()) part.SceneObject.Layer = layer;
        camera.Transform.Position = middle + Vector3.Normalize(sight) * (half / MathF.Tan(camera.FieldOfView * MathF.PI / 360));
        camera.Transform.LookAt(middle);
        if (page == null || page.Width != texture.Width || page.Height != texture.Height)
        {
            if (page != null) EngineObject.DestroyNow(page);
            page = new RenderTexture(texture.Width, texture.Height, true);
        }
        camera.Target = page;
        camera.Render();
        camera.Target = null;
        var pixels = page.ReadBytes();
        order.Develop?.Invoke(pixels);
        texture.Write(pixels);
        texture.OnlyShown = true;
        EngineObject.DestroyNow(model);
    }
}
