using Engine;

namespace Art;

/// <summary>
/// Takes the pictures of models that pages have asked for. It takes a few in each frame, so that pages with many of them open at once. Until its turn comes, a picture shows what was painted there before.
/// </summary>
/// <param name="layer">The layer of the models; the camera sees no other ones.</param>
/// <param name="angle">The angle of the camera, in degrees from one edge of the picture to the other.</param>
/// <param name="sight">The direction from the model to the camera.</param>
/// <param name="light">Null for the light of stages.</param>
internal sealed class Studio(int layer, float angle, Vector3 sight, Color ambient, Mood? light = null)
{
    private const int PerFrame = 2, PerUnseenFrame = 8;

    /// <param name="Model">Makes the model on another core.</param>
    /// <param name="Pose">Puts the model in its place, and returns it with the middle of the picture and half its height.</param>
    /// <param name="Develop">Changes the picture before it is shown: red, green, blue and alpha of each pixel.</param>
    /// <param name="Clear">Called when all waiting pictures have been taken, as several of them may share a model.</param>
    public sealed record Order(Texture Texture, Task Model, Func<(SceneObject Model, Vector3 Middle, float Half)> Pose, Action<byte[]>? Develop, Action Clear);

    private readonly List<Order> _waiting = [], _taken = [];
    private RenderTexture? _page;
    private bool _isOpen;

    public void Take(Order order)
    {
        _waiting.Add(order);
        // An event is used in place of an object with frames of its own: pictures are also asked for while templates are made, whose objects are switched off.
        if (!_isOpen) World.Current.BeforeRender += TakePictures;
        _isOpen = true;
    }

    private void TakePictures()
    {
        // Without a window the pictures can't be taken.
        if (!Camera.CanRender) _waiting.Clear();
        if (_waiting.Count == 0) return;
        if (!Pace.IsSpread || _waiting.Exists(static order => order.Model.IsCompleted)) Open();
        if (_waiting.Count > 0)
        {
            Pace.Owe();
            return;
        }
        foreach (var order in _taken) order.Clear();
        _taken.Clear();
        if (_page != null) EngineObject.DestroyNow(_page);
        _page = null;
    }

    private void Open()
    {
        var (mood, usual) = (RenderSettings.Mood, RenderSettings.Ambient);
        (RenderSettings.Mood, RenderSettings.Ambient) = (light ?? Mood.Stage, ambient);
        var camera = new SceneObject("Studio camera").Add<Camera>();
        (camera.Mask, camera.FieldOfView, camera.Near, camera.Far, camera.Background) = (1 << layer, angle, 1, 100, Color.Clear);
        try
        {
            for (int i = 0, count = 0; i < _waiting.Count && (count < (Pace.IsUnseen ? PerUnseenFrame : PerFrame) || !Pace.IsSpread); i++)
            {
                var order = _waiting[i];
                if (Pace.IsSpread && !order.Model.IsCompleted) continue;
                _waiting.RemoveAt(i--);
                _taken.Add(order);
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

    private void Shoot(Camera camera, Order order)
    {
        var texture = order.Texture;
        var (model, middle, half) = order.Pose();
        foreach (var part in model.GetInChildren<Renderer>()) part.SceneObject.Layer = layer;
        camera.Transform.Position = middle + Vector3.Normalize(sight) * (half / MathF.Tan(camera.FieldOfView * MathF.PI / 360));
        camera.Transform.LookAt(middle);
        if (_page == null || _page.Width != texture.Width || _page.Height != texture.Height)
        {
            if (_page != null) EngineObject.DestroyNow(_page);
            _page = new RenderTexture(texture.Width, texture.Height, true);
        }
        camera.Target = _page;
        camera.Render();
        camera.Target = null;
        var pixels = _page.ReadBytes();
        order.Develop?.Invoke(pixels);
        texture.Write(pixels);
        texture.OnlyShown = true;
        EngineObject.DestroyNow(model);
    }
}
