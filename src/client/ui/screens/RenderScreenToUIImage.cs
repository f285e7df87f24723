#nullable disable annotations
using System.Collections;
using Engine;

namespace KalnClient;

/// <summary>Puts a blurred picture of the battle behind a screen that covers it.</summary>
public sealed class RenderScreenToUIImage : Behaviour
{
    /// <summary>Takes one picture when it is asked to.</summary>
    private sealed class BlurPass : IRenderPass
    {
        private const int Width = 270, Height = 480;
        private static readonly float[] Reaches = [1, 2];

        private readonly RenderTexture _across = new(Width, Height), _picture = new(Width, Height);
        private readonly Material _blur = new(Shader.Find("UI/Blur") ?? Shader.Define("UI/Blur", 3000, ("_Amount", 0f)));

        public bool FinishedRendering { get; private set; } = true;

        public Texture Request()
        {
            if (!RenderPasses.All.Contains(this)) RenderPasses.All.Add(this);
            FinishedRendering = false;
            return _picture;
        }

        public bool Wants(Camera camera, bool last) => last && !FinishedRendering;

        public void Draw(IPainter painter)
        {
            painter.Blit(painter.Drawn, _picture, null, 0);
            foreach (var reach in Reaches)
            {
                _blur.Set(Shader.Id("_Amount"), reach);
                painter.Blit(_picture, _across, _blur, 0);
                painter.Blit(_across, _picture, _blur, 1);
            }
            FinishedRendering = true;
        }

        public void Dispose()
        {
            RenderPasses.All.Remove(this);
            FinishedRendering = true;
            _across.Release();
            _picture.Release();
        }
    }

    private BlurPass _pass;
    private bool activateImage;

    private RawImage Image => field ??= Get<RawImage>();

    /// <summary>The picture shows once it has been taken.</summary>
    public void RenderScreenToTexture()
    {
        Image.Enabled = false;
        activateImage = !ActiveAndEnabled;
        if (!activateImage) Run(TakePicture());
    }

    /// <summary>No camera is switched off for the picture.</summary>
    public void ResetCameraStates() { }

    public void Dispose()
    {
        _pass?.Dispose();
        _pass = null;
        if (Image != null) (Image.Enabled, Image.Texture) = (false, null);
    }

    protected override void OnEnabled()
    {
        if (activateImage) Run(TakePicture());
        activateImage = false;
    }

    protected override void OnDestroyed() => _pass?.Dispose();

    private IEnumerator TakePicture()
    {
        _pass ??= new();
        Image.Texture = _pass.Request();
        while (!_pass.FinishedRendering) yield return null;
        Image.Enabled = true;
    }
}
