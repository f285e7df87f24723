/*
 * Lets fingers draw on a copy of a picture and offers that copy as PaintedTexture. Create builds
 * the hidden surface with its two buttons, Init supplies a picture, and Show makes it visible.
 * OnFrame turns each finger's position into a pixel, draws into the array _pixels and then writes
 * the array to the texture. Closing with the button keeps the drawing, whereas Hide with temp
 * false or destruction releases it.
 */
using Engine;
using Engine.Views;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows a picture as large as the window allows, and lets the player draw on a copy of it.</summary>
public sealed class TextureTouchPainter : Behaviour
{
    private const int Bytes = 4;

    /// <summary>
    /// Holds the last pixel of each finger by its id. A finger without an entry begins a new line.
    /// </summary>
    private readonly Dictionary<int, Vector2> _last = [];
    private Texture? _initialTexture;
    private Image _preview = null!;
    /// <summary>
    /// The picture as rows of four bytes per pixel: red, green, blue and opacity. Strokes change
    /// this array, and the texture only follows when it is written.
    /// </summary>
    private byte[] _pixels = [];
    private RectTransform[] _buttons = [];

    /// <summary>The radius in pixels.</summary>
    public int BrushSize { get; set; } = 10;
    public Color BrushColor { get; set; } = new(1, 0, 0);
    public Texture? PaintedTexture { get; private set; }

    public static TextureTouchPainter Create(EngineObject parent)
    {
        var ground = Shape.New<Image>("Painter", "ground", parent).Stretch();
        (ground.Sprite, ground.RaycastTarget) = (Sprite.White, true);
        var it = ground.SceneObject.Add<TextureTouchPainter>();
        it._preview = Shape.New<Image>("Picture", "", ground).Stretch();
        (it._preview.KeepAspect, it._preview.RaycastTarget) = (true, false);
        var clear = Act("", "button.icon", ground, Align.UpperLeft, 24, -24, 88, 88, "trash");
        clear.Clicked.Add(it.HandleOnClear);
        var close = Act("", "button.green", ground, Align.UpperRight, -24, -24, 88, 88, "check");
        close.Clicked.Add(it.HandleOnClose);
        it._buttons = [clear.RectTransform, close.RectTransform];
        At(Shape.New<TextLabel>("Hint", "body.center", ground), Align.UpperCenter, 0, -40, 600, 50).Rim().Text = "Draw on the picture";
        it.Hide(temp: true);
        return it;
    }

    /// <param name="texture">The picture, which stays as it is: lines are drawn on a copy.</param>
    public void Init(Texture texture)
    {
        Forget();
        _initialTexture = texture;
        PaintedTexture = new(texture.Width, texture.Height);
        _preview.Sprite = new(PaintedTexture, new(0, 0, texture.Width, texture.Height), default);
        // Clearing and the first filling are the same step: the original's bytes are copied over
        // whatever is there.
        HandleOnClear();
    }

    public void Show()
    {
        // A finger may have been on the picture when it was closed, so its last position is forgotten.
        _last.Clear();
        SceneObject.SetActive(true);
    }

    /// <param name="temp">Whether the drawing is kept.</param>
    public void Hide(bool temp)
    {
        SceneObject.SetActive(false);
        if (!temp) Forget();
    }

    public void HandleOnClose() => Hide(temp: true);

    public void HandleOnClear()
    {
        if (PaintedTexture == null || _initialTexture == null) return;
        _pixels = [.. _initialTexture.ReadBytes()];
        PaintedTexture.Write(_pixels);
    }

    /// <summary>Each finger draws its own line.</summary>
    protected override void OnFrame()
    {
        if (PaintedTexture == null) return;
        var hasDrawn = false;
        foreach (var finger in Devices.Fingers)
        {
            // A finger that lifts, touches a button or leaves the picture loses its last position.
            // When it comes back, no line is drawn across the gap.
            if (finger.Phase is TouchPhase.Ended or TouchPhase.Cancelled || Array.Exists(_buttons, it => it.OnScreen().Contains(finger.Position)) || ToPixel(finger.Position) is not { } at)
            {
                _last.Remove(finger.Id);
                continue;
            }
            // A new finger has no last position, so the line goes from the point to itself and
            // becomes a single dot.
            DrawLine(_last.GetValueOrDefault(finger.Id, at), at);
            _last[finger.Id] = at;
            hasDrawn = true;
        }
        // Written once after all fingers, not once per dot.
        if (hasDrawn) PaintedTexture.Write(_pixels);
    }

    protected override void OnDestroyed() => Forget();

    private void Forget()
    {
        // Only the copy is destroyed. The original belongs to the caller, who may still use it.
        if (PaintedTexture != null) Destroy(PaintedTexture);
        (_preview.Sprite, PaintedTexture, _initialTexture) = (null, null, null);
    }

    /// <summary>Returns the pixel below a finger; null outside of the picture, which may have another shape than the window.</summary>
    private Vector2? ToPixel(Vector2 screen)
    {
        var (place, size) = (RectTransform.OnScreen(), new Vector2(PaintedTexture!.Width, PaintedTexture.Height));
        // The smaller ratio fits the whole picture into the window. A picture of 1000 x 500 in a
        // window of 2000 x 2000 has the scale 2, so a finger 100 to the right of the centre is at
        // pixel (550, 250).
        var scale = MathF.Min(place.Width / size.X, place.Height / size.Y);
        var at = (screen - place.Center) / scale + size / 2;
        return at.X >= 0 && at.Y >= 0 && at.X < size.X && at.Y < size.Y ? at : null;
    }

    private void DrawLine(Vector2 from, Vector2 to)
    {
        // Dots lie at most one pixel apart: a distance of 3.2 gives 4 steps and 5 dots. With 0
        // steps the division is avoided and one dot is drawn.
        var steps = (int)MathF.Ceiling(Vector2.Distance(from, to));
        for (var i = 0; i <= steps; i++) DrawDot(steps == 0 ? to : Vector2.Lerp(from, to, (float)i / steps));
    }

    /// <summary>Draws a dot, but only within the picture.</summary>
    private void DrawDot(Vector2 middle)
    {
        var (x, y, wide, high) = ((int)middle.X, (int)middle.Y, PaintedTexture!.Width, PaintedTexture.Height);
        // The ranges are cut at the edges, so the index stays within the array: at y = 3 with a
        // radius of 10, j starts at -3.
        for (var j = Math.Max(-BrushSize, -y); j <= Math.Min(BrushSize, high - 1 - y); j++)
            for (var i = Math.Max(-BrushSize, -x); i <= Math.Min(BrushSize, wide - 1 - x); i++)
            {
                // Leaves out the corners of the square: with a radius of 10, (10, 0) is drawn, but
                // (8, 8) is not, as 128 is more than 100.
                if (i * i + j * j > BrushSize * BrushSize) continue;
                var at = ((y + j) * wide + x + i) * Bytes;
                (_pixels[at], _pixels[at + 1], _pixels[at + 2], _pixels[at + 3]) = ((byte)(BrushColor.R * 255), (byte)(BrushColor.G * 255), (byte)(BrushColor.B * 255), (byte)255);
            }
    }
}
