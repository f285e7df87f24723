// Measures the speed and the allocations of the parts that battles spend their time in.
//   dotnet run --project bench               runs all benchmarks
//   dotnet run --project bench -- fix64 ...  runs those named
// To add one, write a class that implements IBenchmark, in a file of its own.
using Kaln.Bench;

var benchmarks = typeof(IBenchmark).Assembly.GetTypes()
    .Where(type => type.IsClass && typeof(IBenchmark).IsAssignableFrom(type))
    .Select(type => (IBenchmark)Activator.CreateInstance(type)!)
    .OrderBy(benchmark => benchmark.Name, StringComparer.Ordinal)
    .ToList();
var unknown = args.Where(name => benchmarks.All(benchmark => benchmark.Name != name)).ToList();
if (unknown.Count > 0)
{
    Console.Error.WriteLine($"bench: no benchmark '{unknown[0]}'; there are {string.Join(", ", benchmarks.Select(b => b.Name))}");
    return 2;
}
foreach (var benchmark in benchmarks.Where(benchmark => args.Length == 0 || args.Contains(benchmark.Name)))
{
    benchmark.Run(new Meter(benchmark.Name));
}
return 0;
