using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Engine;

namespace Draw;

/// <summary>Lets the loudspeakers ask a world for its sounds.</summary>
internal static unsafe class SoundOutput
{
    private const int Rate = 44100;
    private static volatile Mixer? _source;
    private static AudioStream _stream;

    public static void Open(World world)
    {
        if (HasDevice()) Raylib.InitAudioDevice();
        if (!Raylib.IsAudioDeviceReady())
        {
            Console.Error.WriteLine("There is no sound device; the game is silent.");
            return;
        }
        _source = world.Part<Mixer>();
        _stream = Raylib.LoadAudioStream(Rate, 32, 2);
        Raylib.SetAudioStreamCallback(_stream, &Fill);
        Raylib.PlayAudioStream(_stream);
    }

    public static void Close()
    {
        _source = null;
        if (!Raylib.IsAudioDeviceReady()) return;
        Raylib.UnloadAudioStream(_stream);
        Raylib.CloseAudioDevice();
    }

    /// <summary>The library takes a device that plays nothing where it finds no other, and complains at length before.</summary>
    private static bool HasDevice()
    {
        if (!OperatingSystem.IsLinux()) return true;
        var run = Environment.GetEnvironmentVariable("XDG_RUNTIME_DIR") ?? "";
        return Environment.GetEnvironmentVariable("PULSE_SERVER") is { Length: > 0 } || File.Exists(Path.Combine(run, "pulse", "native")) || File.Exists(Path.Combine(run, "pipewire-0"))
            || Directory.Exists("/dev/snd") && Directory.EnumerateFiles("/dev/snd", "pcm*p").Any();
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Fill(void* buffer, uint frames)
    {
        var samples = new Span<float>(buffer, (int)frames * 2);
        if (_source is { } mixer) mixer.Mix(samples, Rate);
        else samples.Clear();
    }
}
