using Engine;
using Engine.Views;
using KalnMeta;

namespace KalnClient;

/// <summary>The part of a campaign to the left or right of the one on the map.</summary>
public readonly record struct CampaignPart(ICampaignProgression Campaign, int Part);

/// <summary>Shows the neighbouring part while the player drags the map aside. It is a picture that is taken when the drag begins, as drawing two landscapes at once would take twice as long.</summary>
internal sealed class LandBeside : Behaviour
{
    /// <summary>A layer that only the picture's camera draws.</summary>
    private const int Layer = 29;

    private readonly Dictionary<int, RenderTexture> _pictures = [];
    private RawImage _image = null!;
    private PageStage _stage = null!;
    private (int Side, Task Made, Action Build)? _awaited;
    private Vector2 _window;
    private int _side;

    public static LandBeside Create(RectTransform map, PageStage stage)
    {
        var image = Shape.New<RawImage>("Beside", "", map);
        (image.RaycastTarget, image.Transform.SiblingIndex) = (false, 0);
        var it = image.SceneObject.Add<LandBeside>();
        (it._image, it._stage) = (image, stage);
        // The colour makes the neighbouring part look hazy.
        (image.Enabled, image.Color) = (false, new(0.8f, 0.82f, 0.9f));
        return it;
    }

    /// <param name="side">-1 for the left, 1 for the right.</param>
    public void Show(int side, CampaignPart part, string heroId)
    {
        if (_window != Display.Size) Forget();
        (_window, _side) = (Display.Size, side);
        if (_pictures.ContainsKey(side) || _awaited?.Side == side || !Camera.CanRender) return;
        _awaited = (side, CampaignLand.Prepare(part.Campaign, part.Part, heroId), () => Take(side, part));
    }

    /// <summary>Forgets the pictures, as the map shows another part now.</summary>
    public void Forget()
    {
        _awaited = null;
        foreach (var picture in _pictures.Values) picture.Release();
        _pictures.Clear();
        _image.Enabled = false;
    }

    protected override void OnDestroyed()
    {
        foreach (var picture in _pictures.Values) picture.Release();
    }

    protected override void OnLateFrame()
    {
        if (_awaited is { Made.IsCompletedSuccessfully: true } ready)
        {
            _awaited = null;
            ready.Build();
        }
        _image.Enabled = _stage.Slide != 0 && _pictures.ContainsKey(_side);
        if (!_image.Enabled) return;
        // The picture lies below the shades of the map.
        _image.Transform.SiblingIndex = 0;
        _image.Texture = _pictures[_side];
        // The picture is as wide as the window and lies directly beside the visible landscape.
        _image.Stretch();
        _image.RectTransform.AnchoredPosition = new((_stage.Slide + _side) * _image.RectTransform.Rect.Size.X, 0);
    }

    /// <summary>Takes the picture within one frame, so that the neighbouring landscape never appears on the map.</summary>
    private void Take(int side, CampaignPart part)
    {
        var (campaign, index) = part;
        SceneObject place = new("LandBeside");
        var reached = campaign.IsLocked() ? -1 : campaign.GetLastLocationIndexReached() - index * campaign.LevelsPerPart;
        CampaignLand.Build(campaign, index, reached).Transform.SetParent(place.Transform, false);
        foreach (var renderer in place.GetInChildren<Renderer>()) renderer.SceneObject.Layer = Layer;
        var (camera, map) = (new SceneObject("Camera").Add<Camera>(), _stage.Camera);
        camera.Transform.SetParent(place.Transform, false);
        (camera.Transform.LocalPosition, camera.Transform.LocalRotation) = (map.Transform.LocalPosition, map.Transform.LocalRotation);
        (camera.Near, camera.Far, camera.Background, camera.Mask) = (map.Near, map.Far, CampaignLand.GetHaze(campaign, index), 1 << Layer);
        camera.Projection = map.Projection is { } lens ? lens with { M31 = lens.M31 - _stage.Slide * 2 } : null;
        RenderTexture picture = new((int)Display.Size.X, (int)Display.Size.Y, depth: true);
        _pictures[side] = camera.Target = picture;
        camera.Render();
        camera.Target = null;
        DestroyNow(place);
    }
}
