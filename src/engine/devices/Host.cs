namespace Engine;

/// <summary>What only a window can do. This base class stands in for it in worlds without a window.</summary>
internal class Host
{
    /// <summary>The host of the current world.</summary>
    public static Host Current
    {
        get => World.Current.Part<Slot>().Host;
        set => World.Current.Part<Slot>().Host = value;
    }

    public virtual string Clipboard { get; set; } = "";
    public virtual string GraphicsInterface => "none";
    public virtual string GraphicsCard => "none";
    public virtual string GraphicsDriver => "none";
    public virtual float Dpi => 96;
    public virtual void SetPointer(Texture picture) { }
    public virtual void Resize(Vector2 size) => World.Current.ScreenSize = size;
    public virtual void KeepAwake(bool on) { }
    public virtual void Open(string address) { }

    /// <summary>The picture that was drawn last.</summary>
    public virtual Texture Capture()
    {
        var size = World.Current.ScreenSize;
        var black = new Texture((int)size.X, (int)size.Y);
        black.Fill(Color.Black);
        return black;
    }

    /// <summary>Reads a picture file; none for a file that can't be read.</summary>
    public virtual Texture? Decode(byte[] file) => null;

    /// <summary>Gives unused memory back to the system.</summary>
    public virtual void FreeMemory() { }
    public virtual void Send(Texture texture) { }

    /// <summary>Reads back what was drawn into a texture.</summary>
    public virtual void Read(RenderTexture texture, byte[] pixels) { }

    private sealed class Slot
    {
        public Host Host = new();
    }
}
