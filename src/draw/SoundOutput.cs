using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Engine;

namespace Draw;

/// <summary>Lets the loudspeakers ask a world for its sounds.</summary>
static unsafe class SoundOutput
{
    const int Rate = 44100;
    static volatile Mixer? source;
    static AudioStream stream;

    public static void Open(World world)
    {
        if (HasDevice()) Raylib.InitAudioDevice();
        if (!Raylib.IsAudioDeviceReady())
        {
            Console.Error.WriteLine("play: there is no sound device; the game is silent");
            return;
        }
        source = world.Part<Mixer>();
        stream = Raylib.LoadAudioStream(Rate, 32, 2);
        Raylib.SetAudioStreamCallback(stream, &Fill);
        Raylib.PlayAudioStream(stream);
    }

    public static void Close()
    {
        source = null;
        if (!Raylib.IsAudioDeviceReady()) return;
        Raylib.UnloadAudioStream(stream);
        Raylib.CloseAudioDevice();
    }

    /// <summary>The library takes a device that plays nothing where it finds no other, and complains at length before.</summary>
    static bool HasDevice()
    {
        if (!OperatingSystem.IsLinux()) return true;
        var run = Environment.GetEnvironmentVariable("XDG_RUNTIME_DIR") ?? "";
        return Environment.GetEnvironmentVariable("PULSE_SERVER") is { Length: > 0 } || File.Exists(Path.Combine(run, "pulse", "native")) || File.Exists(Path.Combine(run, "pipewire-0"))
            || Directory.Exists("/dev/snd") && Directory.EnumerateFiles("/dev/snd", "pcm*p").Any();
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Fill(void* buffer, uint frames)
    {
        var samples = new Span<float>(buffer, (int)frames * 2);
        if (source is { } mixer) mixer.Mix(samples, Rate);
        else samples.Clear();
    }
}
